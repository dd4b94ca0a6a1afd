import { type Ref, useRef, useState } from 'react';
import { Pressable, StyleSheet, type TextInput, View } from 'react-native';
import { eidDayChoices, eidDayLabel, eidName } from '@/core/companion/eid';
import {
  EID_NOTES_MAX,
  EID_SESSIONS_MAX,
  EID_VENUE_NAME_MAX,
  MASJID_ADDRESS_MAX,
} from '@/core/document/masjid-terms';
import type { EidSession } from '@/core/document/masjid-times';
import { eidOf } from '@/core/masjid/eid';
import {
  type EidDraft,
  eidDraft,
  eidDraftMixed,
  eidDraftSessions,
  nextEidTime,
} from '@/core/masjid/eid-draft';
import { setEidSessions } from '@/core/masjid/marks';
import { joinWithDots } from '@/core/masjid/times-text';
import { minutesLabel } from '@/core/text/date-forms';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { Chips } from '@/src/ui/controls/Chips';
import { Segmented } from '@/src/ui/controls/Segmented';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { TextField } from '@/src/ui/controls/TextField';
import { TimeField } from '@/src/ui/controls/TimeField';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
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
  const change = (fields: Partial<EidDraft>) => setDraft({ ...draft, ...fields });

  const write = (sessions: readonly EidSession[]) => {
    const announced = choices && { occasion: choices.occasion, year: choices.year, day: draft.day };
    if (!settings.update((now) => setEidSessions(now, sessions, announced, new Date()))) return;
    onClose();
    toast(t('eid.edit.saved'));
  };
  const save = () => {
    const sessions = eidDraftSessions(draft, eidOf(settings.read().masjid).sessions);
    if (sessions) return write(sessions);
    setRefused(true);
    placeName.current?.focus(); // and so into sight
  };
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('eid.edit.title')}
      subtitle={joinWithDots([
        choices ? t('eid.edit.for', { name: eidName(choices, i18n) }) : t('eid.edit.standing'),
        t('eid.edit.sub', { masjid: name || t('eid.yourMasjid') }),
      ])}
      footer={
        <View style={styles.buttons}>
          <Button ghost label={t('eid.edit.clear')} onPress={() => write([])} style={styles.lesser} />
          <Button label={t('eid.edit.save')} disabled={wrong} onPress={save} style={styles.greater} />
        </View>
      }
    >
      <View style={styles.body}>
        <Prayers draft={draft} onChange={(prayers) => change({ prayers })} onWrong={setWrong} />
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
          <Venue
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
              value={draft.day}
              onChange={(day) => change({ day })}
            />
          </>
        )}
      </View>
    </Sheet>
  );
}

type PrayersProps = {
  draft: EidDraft;
  onChange: (prayers: EidDraft['prayers']) => void;
  /** Whether a time is being typed that is none. */
  onWrong: (wrong: boolean) => void;
};

/** One prayer at a time is open to be changed. */
function Prayers({ draft, onChange, onWrong }: PrayersProps) {
  const i18n = useI18n();
  const { t } = i18n;
  const { prayers } = draft;
  const [shown, setShown] = useState(0);
  const mixed = eidDraftMixed(draft);
  const add = () => {
    const at = nextEidTime(prayers.map((prayer) => prayer.at));
    onChange([...prayers, { at, venue: prayers.at(-1)?.venue ?? null }]);
    setShown(prayers.length);
  };
  return (
    <>
      {prayers.map(({ at, venue }, index) => {
        const nth = `${i18n.number(index + 1)}${i18n.ordinal(index + 1)}`;
        const title = t('eid.edit.prayer', { nth });
        const time = minutesLabel(i18n, at);
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: two prayers may have one time while they are edited
          <View key={index} style={styles.prayer}>
            <Pressable
              role="button"
              aria-label={`${title} ${time}`}
              aria-expanded={shown === index}
              onPress={() => setShown(index)}
              style={styles.head}
            >
              <View style={styles.words}>
                <Text style={text.smallName}>{title}</Text>
                {mixed && (
                  <Text style={text.help}>
                    {venue ? venue.name || venue.address : t('eid.edit.atMasjid')}
                  </Text>
                )}
              </View>
              <Text style={text.figure}>{time}</Text>
            </Pressable>
            {shown === index && (
              <>
                <TimeField
                  needed
                  label={title}
                  value={at}
                  onChange={(next) => next !== null && onChange(prayers.with(index, { at: next, venue }))}
                  onWrong={onWrong}
                />
                <SmallButton
                  kind="quiet"
                  icon="trash"
                  label={t('eid.edit.remove')}
                  onPress={() => onChange(prayers.toSpliced(index, 1))}
                  style={styles.remove}
                />
              </>
            )}
          </View>
        );
      })}
      {prayers.length < EID_SESSIONS_MAX && (
        <Button
          ghost
          icon="plus"
          label={t(prayers.length === 0 ? 'eid.edit.add' : 'eid.edit.another')}
          onPress={add}
        />
      )}
    </>
  );
}

type VenueFields = EidDraft['venue'];
type VenueProps = {
  venue: VenueFields;
  name: Ref<TextInput>;
  refused: boolean;
  onChange: (venue: VenueFields) => void;
};

function Venue({ venue, name: field, refused, onChange }: VenueProps) {
  const { t } = useI18n();
  const { name, address, notes, outdoor } = venue;
  const missing = refused && !name.trim() && !address.trim();
  return (
    <>
      <TextField
        ref={field}
        icon="masjid"
        label={t('eid.edit.venueName')}
        value={name}
        onChangeText={(text) => onChange({ ...venue, name: text })}
        maxLength={EID_VENUE_NAME_MAX}
        bad={missing}
      />
      {missing && <Note bad>{t('eid.edit.needName')}</Note>}
      <TextField
        icon="mapPin"
        label={t('eid.edit.venueAddress')}
        value={address}
        onChangeText={(text) => onChange({ ...venue, address: text })}
        maxLength={MASJID_ADDRESS_MAX}
      />
      <Segmented
        label={t('eid.edit.where')}
        options={[
          { value: false, label: t('eid.edit.inside') },
          { value: true, label: t('eid.edit.outside') },
          { value: null, label: t('eid.edit.notSaid') },
        ]}
        value={outdoor}
        onChange={(next) => onChange({ ...venue, outdoor: next })}
      />
      <TextField
        icon="note"
        label={t('eid.edit.notes')}
        value={notes}
        onChangeText={(text) => onChange({ ...venue, notes: text })}
        maxLength={EID_NOTES_MAX}
      />
    </>
  );
}

const styles = StyleSheet.create({
  body: { gap: 14, padding: 4 },
  buttons: { flexDirection: 'row', gap: 12 },
  lesser: { flex: 1 },
  greater: { flex: 1.3 },
  prayer: {
    gap: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: color.glassEdge,
    paddingBottom: 8,
  },
  head: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flex: 1 },
  remove: { alignSelf: 'center' },
});
