import { router } from 'expo-router';
import { type ComponentType, createContext, useContext, useState } from 'react';
import { afreshSettings } from '@/core/document/afresh';
import { type DoorSheet, doorView } from '@/core/settings/doors';
import type { Door } from '@/core/settings/screens';
import { updates, useUpdates } from '@/src/content/updates';
import { appVersion } from '@/src/platform/app-version';
import { showDialog } from '@/src/platform/dialog';
import { openLink } from '@/src/platform/links';
import { quran } from '@/src/player/quran';
import { openPlace } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { FailedLine, InfoRow, NavRow } from '@/src/ui/rows';

/** Sheets of other areas that settings rows can open. */
export const DoorSheets = createContext<
  Partial<Record<DoorSheet, ComponentType<{ open: boolean; onClose: () => void }>>>
>({});

/** A settings row that opens another screen or sheet, or shows a fact. */
export function DoorRow({ door }: { door: Door }) {
  const { t } = useI18n();
  const update = useUpdates();
  const { opens, ...words } = useView(
    (now, settings, i18n) => doorView(door, { settings, i18n, now, version: appVersion, update }),
    [door, update],
  );
  const { startAfresh, refused } = useAfresh();
  const sheets = useContext(DoorSheets);
  const [isOpen, setOpen] = useState(false);
  const testID = `settings.door.${door}`;
  if (!opens) return <InfoRow {...words} testID={testID} />;

  const DoorSheet = typeof opens === 'object' && 'sheet' in opens ? sheets[opens.sheet] : undefined;
  const open = () => {
    if (opens === 'afresh') startAfresh();
    else if (opens === 'update') updates.onTap();
    else if ('sheet' in opens) setOpen(true);
    else if ('link' in opens) openLink(opens.link);
    else router.push(opens.route);
  };
  return (
    <>
      <NavRow {...words} destructive={opens === 'afresh'} onPress={open} testID={testID} />
      {refused && <FailedLine text={t('settingsR3.saveFailed')} />}
      {DoorSheet && <DoorSheet open={isOpen} onClose={() => setOpen(false)} />}
    </>
  );
}

function useAfresh() {
  const { t } = useI18n();
  const [refused, setRefused] = useState(false);
  const startAfresh = async () => {
    const answer = await showDialog({
      title: t('settingsR3.afresh.ask.title'),
      message: t('settingsR3.afresh.ask.body'),
      buttons: [
        { answer: 'no', label: t('settingsR3.afresh.ask.no'), role: 'cancel' },
        { answer: 'yes', label: t('settingsR3.afresh.ask.yes'), role: 'destructive' },
      ],
    });
    if (answer !== 'yes') return;
    if (!settings.update(afreshSettings)) return setRefused(true);
    quran.stop(); // the first run has no button for it
    openPlace('/');
  };
  return { startAfresh, refused };
}
