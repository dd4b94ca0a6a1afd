import { useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { eidDayChoices, eidDayLabel, eidName } from '@/core/companion/eid';
import type { EidSession } from '@/core/document/masjid-times';
import { eidOf } from '@/core/masjid/eid';
import { type EidDraft, eidDraft, eidDraftMixed, eidDraftSessions } from '@/core/masjid/eid-draft';
import { setEidSessions } from '@/core/masjid/marks';
import { joinWithDots } from '@/core/masjid/times-text';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { toast, toastUndo } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { Chips } from '@/src/ui/controls/Chips';
import { Segmented } from '@/src/ui/controls/Segmented';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { EidPrayerFields } from './EidPrayerFields';
import { EidVenueFields } from './EidVenueFields';
import { Note } from './parts';

type Props = { open: boolean; name: string; onClose: () => void };

/** The Eid prayers as the user's masjid announced them: when, where and on which day. */
export function EidEditor({ open, name, onClose }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const choices = useView((now, of) => eidDayChoices(now, of));
  const [draft, setDraft] = useState(() => eidDraft(settings.read()));
  const [refused, setRefused] = useState(false);
  const [wrong, setWrong] = useState(false);
  const placeName = useRef<TextInput>(null);
  const [opened, setOpened] = useState(open);
  if (opened !== open) {
    setOpened(open);
    if (open) setDraft(eidDraft(settings.read()));
    setRefused(false);
  }
  // The draft can hold the day of the Eid before.
  const day = choices?.days.find((each) => each === draft.day) ?? null;
  const change = (fields: Partial<EidDraft>) => setDraft({ ...draft, ...fields });

  const store = (sessions: readonly EidSession[]) => {
    const announced = choices && { occasion: choices.occasion, year: choices.year, day };
    return settings.update((now) => setEidSessions(now, sessions, announced, new Date()));
  };
  const write = (sessions: readonly EidSession[]) => {
    if (!store(sessions)) return;
    onClose();
    toast(t('eid.edit.saved'));
  };
  /** A place was typed, but only a prayer can have one. */
  const lacksPrayer = draft.whereEdited && draft.elsewhere && draft.prayers.length === 0;
  const drafted = () =>
    lacksPrayer ? null : eidDraftSessions(draft, eidOf(settings.read().masjid).sessions);
  const closeUnsaved = () => {
    onClose();
    const before = JSON.stringify(eidDraft(settings.read()));
    if (!open || JSON.stringify({ ...draft, whereEdited: false }) === before) return;
    const sessions = drafted();
    if (sessions) toastUndo(t('eid.edit.notSaved'), () => store(sessions));
    else toast(t('eid.edit.notSaved'));
  };
  const save = () => {
    const sessions = drafted();
    if (sessions) return write(sessions);
    if (lacksPrayer) return toast(t('eid.edit.add'));
    setRefused(true);
    placeName.current?.focus(); // and so into sight
  };
  return (
    <Sheet
      open={open}
      onClose={closeUnsaved}
      title={t('eid.edit.title')}
      subtitle={joinWithDots([
        choices ? t('eid.edit.for', { name: eidName(choices, i18n) }) : t('eid.edit.standing'),
        t('eid.edit.sub', { masjid: name || t('eid.yourMasjid') }),
      ])}
      footer={
        <View style={styles.buttons}>
          <Button outlined label={t('eid.edit.clear')} onPress={() => write([])} style={styles.lesser} />
          <Button label={t('eid.edit.save')} disabled={wrong} onPress={save} style={styles.greater} />
        </View>
      }
    >
      <View style={styles.body}>
        <EidPrayerFields draft={draft} onChange={(prayers) => change({ prayers })} onWrong={setWrong} />
        <Text style={text.label}>{t('eid.edit.where')}</Text>
        <Segmented
          label={t('eid.edit.where')}
          options={[
            { value: false, label: t('eid.edit.atMasjid') },
            { value: true, label: t('eid.edit.elsewhere') },
          ]}
          value={draft.elsewhere}
          onChange={(elsewhere) => change({ elsewhere, whereEdited: true })}
        />
        {eidDraftMixed(draft) && <Note>{t('eid.edit.mixed')}</Note>}
        {draft.elsewhere && (
          <EidVenueFields
            venue={draft.venue}
            name={placeName}
            refused={refused}
            onChange={(venue) => change({ venue, whereEdited: true })}
          />
        )}
        {choices && (
          <>
            <Text style={text.label}>{t('eid.edit.day')}</Text>
            <Chips
              label={t('eid.edit.day')}
              options={[
                { value: null, label: t('eid.edit.dayExpected') },
                ...choices.days.map((day) => ({ value: day, label: eidDayLabel(day, i18n) })),
              ]}
              value={day}
              onChange={(picked) => change({ day: picked })}
            />
          </>
        )}
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 14, padding: 4 },
  buttons: { flexDirection: 'row', gap: 12 },
  lesser: { flex: 1 },
  greater: { flex: 1.3 },
});
