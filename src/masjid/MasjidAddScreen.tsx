import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, type TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MASJID_NAME_MAX, MASJID_URL_MAX } from '@/core/document/masjid-terms';
import { formDraft, sendsNote, withoutMasjid } from '@/core/masjid/add-form';
import { iqamahWarner } from '@/core/masjid/iqamah-warnings';
import { Scene } from '@/src/stage/Scene';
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
import { IqamahRows } from './IqamahRows';
import { JumuahRows } from './JumuahRows';
import { PhotoField } from './PhotoField';
import { FormPart, Note } from './parts';
import { submissionConfig } from './submissions';
import { useAddForm } from './use-add-form';
import { WhereFields } from './WhereFields';

/** Adds a masjid that the directory doesn't list. It is the user's from then on, and goes to review if they share it. */
export function MasjidAddScreen() {
  const i18n = useI18n();
  const { t } = i18n;
  const { name = '', focus } = useLocalSearchParams<{ name?: string; focus?: string }>();
  const { bottom } = useSafeAreaInsets();
  const { readingPad } = useLayout();
  const { fields, missing, change, save, chooseKnown } = useAddForm(name);
  const shareTimes = useShareTypedTimes();
  const list = useRef<ScrollView>(null);
  const nameField = useRef<TextInput>(null);
  const { shared } = fields;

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

  const trySave = () => {
    const lacks = save();
    if (lacks) list.current?.scrollTo({ y: 0 });
    if (lacks === 'name') nameField.current?.focus();
  };
  const hasJumped = useRef(false);
  /** Jumps to the part that the user came for. Later its place changes with each note above it. */
  const jumpTo = (part: string) => (y: number) => {
    if (focus !== part || y === 0 || hasJumped.current) return;
    hasJumped.current = true;
    list.current?.scrollTo({ y: Math.max(0, y - 24), animated: false });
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
          <WhereFields
            fields={fields}
            onChange={change}
            missing={missing === 'where'}
            onKnown={chooseKnown}
          />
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
            onPress={trySave}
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
