import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, type TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MASJID_NAME_MAX, MASJID_URL_MAX } from '@/core/document/masjid-terms';
import {
  emptyForm,
  firstMissing,
  formDraft,
  formHasContent,
  type MasjidAddFields,
  sendsNote,
  withoutMasjid,
} from '@/core/masjid/add-form';
import type { DirectoryMasjid } from '@/core/masjid/directory';
import { iqamahWarner } from '@/core/masjid/iqamah-warnings';
import { showDialog } from '@/src/platform/dialog';
import { Scene } from '@/src/stage/Scene';
import { useLeaveGuard } from '@/src/state/leave-guard';
import { openMasjidFromTop } from '@/src/state/openers';
import { toast } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { Chips } from '@/src/ui/controls/Chips';
import { TextField } from '@/src/ui/controls/TextField';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { useLayout } from '@/src/ui/layout';
import { GUTTER, PAGE_WIDTH } from '@/src/ui/page';
import { text } from '@/src/ui/text-styles';
import { AboutFields } from './AboutFields';
import { addMasjid, useMasjidActions } from './actions';
import { IqamahRows } from './IqamahRows';
import { JumuahRows } from './JumuahRows';
import { PhotoField } from './PhotoField';
import { FormPart, Note } from './parts';
import { dropDraftPhoto } from './photo';
import { submissionConfig } from './submissions';
import { WhereFields } from './WhereFields';

/** How long the message on the added masjid shows. */
const MESSAGE_MS = 4000;

/** Adds a masjid that the directory doesn't list. It is the user's from then on, and goes to review if they share it. */
export function MasjidAddScreen() {
  const i18n = useI18n();
  const { t } = i18n;
  const { name = '', focus } = useLocalSearchParams<{ name?: string; focus?: string }>();
  const { bottom } = useSafeAreaInsets();
  const { readingPad } = useLayout();
  const { makeDefault } = useMasjidActions();
  const [fields, setFields] = useState(() => emptyForm(name.slice(0, MASJID_NAME_MAX)));
  const [missing, setMissing] = useState<'name' | 'where' | null>(null);
  const shareTimes = useShareTypedTimes();
  const list = useRef<ScrollView>(null);
  const nameField = useRef<TextInput>(null);
  const done = useRef(false);
  const { shared } = fields;

  const change = (next: Partial<MasjidAddFields>) => {
    setFields((now) => ({ ...now, ...next }));
    if (next.where || (missing === 'name' && next.name)) setMissing(null);
  };
  const warn = useView(
    (now, of, texts) => {
      const friday = { ...of.friday, sessions: formDraft(fields).jumuah };
      return iqamahWarner({ ...withoutMasjid(of), friday }, now, texts);
    },
    [fields],
  );
  const sends = useView(
    (now, { location }, texts) => sendsNote(fields, location.label, shareTimes, now, texts),
    [fields, shareTimes],
  );

  useLeaveGuard(
    () => !done.current && formHasContent(fields),
    async (leave) => {
      const answer = await showDialog({
        title: t('mtab.add.leave.title'),
        message: t('mtab.add.leave.body'),
        buttons: [
          { answer: 'keep', label: t('mtab.add.leave.keep'), role: 'cancel' },
          { answer: 'discard', label: t('mtab.add.leave.discard'), role: 'destructive' },
        ],
      });
      if (answer !== 'discard') return;
      done.current = true;
      dropDraftPhoto();
      leave();
    },
  );

  const save = async () => {
    const lacks = firstMissing(fields);
    if (lacks) {
      setMissing(lacks);
      toast(t(lacks === 'name' ? 'masjidAdd.needName' : 'masjidAdd.needWhere'));
      list.current?.scrollTo({ y: 0 });
      if (lacks === 'name') nameField.current?.focus();
      return;
    }
    const added = addMasjid(formDraft(fields), fields.photo !== null);
    if (!added) return;
    done.current = true;
    openMasjidFromTop();
    const sent = await added.sent;
    toast(
      t(!shared ? 'masjidAdd.done.private' : sent ? 'masjidAdd.done.sent' : 'masjidAdd.done.unsent'),
      MESSAGE_MS,
    );
    const [read] = await Promise.all([added.read, new Promise((seen) => setTimeout(seen, MESSAGE_MS))]);
    if (read) toast(t('masjidAdd.link.read'));
  };
  const known = (masjid: DirectoryMasjid) => {
    if (!makeDefault(masjid)) return;
    done.current = true;
    dropDraftPhoto();
    openMasjidFromTop();
    toast(t('masjid.picked', { name: masjid.name }));
  };
  /** Jumps to the part that the user came for, once it has its place. */
  const jumpTo = (part: string) => (y: number) => {
    if (focus === part && y > 0) list.current?.scrollTo({ y: Math.max(0, y - 24), animated: false });
  };

  return (
    <View testID="masjid.add" style={styles.screen}>
      <Scene dim />
      <ScrollView
        ref={list}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[
          styles.content,
          { paddingHorizontal: readingPad(PAGE_WIDTH, GUTTER), paddingBottom: bottom + 60 },
        ]}
      >
        <FormPart title={t('masjidAdd.name')} hint={t('masjidAdd.needed')}>
          <TextField
            ref={nameField}
            icon="masjid"
            label={t('masjidAdd.name')}
            placeholder={t('masjidAdd.name.placeholder')}
            value={fields.name}
            onChangeText={(typed) => change({ name: typed })}
            maxLength={MASJID_NAME_MAX}
            autoCapitalize="words"
            returnKeyType="done"
            invalid={missing === 'name'}
          />
          {missing === 'name' && <Note bad>{t('masjidAdd.needName')}</Note>}
        </FormPart>

        <FormPart title={t('masjidAdd.public')}>
          <Chips
            label={t('masjidAdd.public')}
            options={[
              { value: 'yes', label: t('masjidAdd.public.yes'), icon: 'check' },
              { value: 'no', label: t('masjidAdd.public.no'), icon: 'lock' },
            ]}
            value={shared ? 'yes' : 'no'}
            onChange={(answer) => change({ shared: answer === 'yes' })}
          />
          {!shared && <Note>{t('masjidAdd.public.note')}</Note>}
        </FormPart>

        <FormPart title={t('masjidAdd.where')} hint={t('masjidAdd.needed')}>
          <WhereFields fields={fields} onChange={change} missing={missing === 'where'} onKnown={known} />
        </FormPart>

        <FormPart title={t('masjidAdd.link')} hint={t('masjidAdd.ifHasOne')}>
          <TextField
            icon="globe"
            label={t('masjidAdd.link')}
            placeholder={t('masjidAdd.link.placeholder')}
            value={fields.link}
            onChangeText={(link) => change({ link })}
            maxLength={MASJID_URL_MAX}
            inputMode="url"
            autoCapitalize="none"
            autoCorrect={false}
          />
          {shared && <Note>{t('masjidAdd.link.note')}</Note>}
        </FormPart>

        <FormPart title={t('masjidAdd.iqamah')} hint={t('masjidAdd.ifKnown')} onPlace={jumpTo('times')}>
          <IqamahRows
            value={fields.iqamah}
            onChange={(prayer, value) => change({ iqamah: { ...fields.iqamah, [prayer]: value } })}
            warn={warn}
          />
          <Note>{t('masjidAdd.iqamah.rowsNote')}</Note>
        </FormPart>

        <FormPart title={t('masjidAdd.jumuah')} hint={t('masjidAdd.upTo3')}>
          <JumuahRows value={fields.jumuah} onChange={(jumuah) => change({ jumuah })} />
          <Note>{t('masjidAdd.jumuah.note')}</Note>
        </FormPart>

        {shared && (
          <FormPart onPlace={jumpTo('photo')}>
            <PhotoField photo={fields.photo} onPhoto={(photo) => change({ photo })} />
          </FormPart>
        )}

        <AboutFields fields={fields} onChange={change} />

        <View style={styles.part}>
          <LiveText style={text.detail}>{sends}</LiveText>
          <Button
            icon={shared ? 'send' : 'check'}
            label={t(shared ? 'masjidAdd.send' : 'masjidAdd.save')}
            onPress={save}
          />
        </View>
      </ScrollView>
    </View>
  );
}

/** Whether the service wants the times that are typed here. */
function useShareTypedTimes() {
  const [share, setShare] = useState(false);
  useEffect(() => {
    let here = true;
    void submissionConfig().then(({ shareTypedTimes }) => here && setShare(shareTypedTimes));
    return () => {
      here = false;
    };
  }, []);
  return share;
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { gap: 28, paddingTop: 16 },
  part: { gap: 12 },
});
