import { useRef, useState } from 'react';
import { MASJID_NAME_MAX } from '@/core/document/masjid-terms';
import {
  emptyForm,
  firstMissing,
  formDraft,
  formHasContent,
  type MasjidAddFields,
} from '@/core/masjid/add-form';
import type { DirectoryMasjid } from '@/core/masjid/directory';
import { showDialog } from '@/src/platform/dialog';
import { useLeaveGuard } from '@/src/state/leave-guard';
import { openMasjidFromTop } from '@/src/state/openers';
import { t } from '@/src/state/texts';
import { toast } from '@/src/state/toast';
import { type Added, addMasjid, useMasjidActions } from './actions';
import { dropDraftPhoto } from './photo';

/** How long the message on the added masjid shows. */
const MESSAGE_MS = 4000;

/**
 * What the user has entered for a masjid that the directory doesn't list, and the ways to finish: saving it, choosing a
 * masjid that is known already, or leaving, which asks first.
 */
export function useAddForm(name: string) {
  const { makeDefault } = useMasjidActions();
  const [fields, setFields] = useState(() => emptyForm(name.slice(0, MASJID_NAME_MAX)));
  const [missing, setMissing] = useState<'name' | 'where' | null>(null);
  const isFinished = useRef(false);

  const change = (next: Partial<MasjidAddFields>) => {
    setFields((now) => ({ ...now, ...next }));
    if (next.where || (missing === 'name' && next.name)) setMissing(null);
  };

  /** Returns the required field that is still empty, if that prevents saving. */
  const save = () => {
    const lacks = firstMissing(fields);
    if (lacks) {
      setMissing(lacks);
      toast(t(lacks === 'name' ? 'masjidAdd.needName' : 'masjidAdd.needWhere'));
      return lacks;
    }
    const added = addMasjid(formDraft(fields), fields.photo !== null);
    if (!added) return null;
    isFinished.current = true;
    openMasjidFromTop();
    void reportAdded(added, fields.shared);
    return null;
  };

  const chooseKnown = (masjid: DirectoryMasjid) => {
    if (!makeDefault(masjid)) return;
    isFinished.current = true;
    dropDraftPhoto();
    openMasjidFromTop();
    toast(t('masjid.picked', { name: masjid.name }));
  };

  useLeaveGuard(
    () => !isFinished.current && formHasContent(fields),
    async (leave) => {
      if (!(await askToDiscard())) return;
      isFinished.current = true;
      dropDraftPhoto();
      leave();
    },
  );

  return { fields, missing, change, save, chooseKnown };
}

async function askToDiscard() {
  const answer = await showDialog({
    title: t('mtab.add.leave.title'),
    message: t('mtab.add.leave.body'),
    buttons: [
      { answer: 'keep', label: t('mtab.add.leave.keep'), role: 'cancel' },
      { answer: 'discard', label: t('mtab.add.leave.discard'), role: 'destructive' },
    ],
  });
  return answer === 'discard';
}

/** Tells the user whether the service has the masjid, and then whether its link gave times. */
async function reportAdded({ sent, read }: Added, shared: boolean) {
  const isSent = await sent;
  toast(
    t(!shared ? 'masjidAdd.done.private' : isSent ? 'masjidAdd.done.sent' : 'masjidAdd.done.unsent'),
    MESSAGE_MS,
  );
  const [hasTimes] = await Promise.all([read, new Promise((seen) => setTimeout(seen, MESSAGE_MS))]);
  if (hasTimes) toast(t('masjidAdd.link.read'));
}
