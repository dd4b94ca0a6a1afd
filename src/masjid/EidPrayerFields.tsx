import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { EID_SESSIONS_MAX } from '@/core/document/masjid-terms';
import { eidOf } from '@/core/masjid/eid';
import { type EidDraft, eidDraftMixed, nextEidTime } from '@/core/masjid/eid-draft';
import { minutesLabel } from '@/core/text/date-forms';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { TimeField } from '@/src/ui/controls/TimeField';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type PrayersProps = {
  draft: EidDraft;
  onChange: (prayers: EidDraft['prayers']) => void;
  /** Called with true while the typed time is no time. */
  onWrong: (wrong: boolean) => void;
};

/** The Eid prayers, of which one at a time is open to be changed. */
export function EidPrayerFields({ draft, onChange, onWrong }: PrayersProps) {
  const i18n = useI18n();
  const { t } = i18n;
  const { prayers } = draft;
  const [shown, setShown] = useState(0);
  const mixed = eidDraftMixed(draft);
  const add = () => {
    const at = nextEidTime(prayers.map((prayer) => prayer.at));
    // Without another prayer, the sheet still shows the place that was stored.
    const before = prayers.at(-1) ?? eidOf(settings.read().masjid).sessions.find(({ venue }) => venue);
    onChange([...prayers, { at, venue: before?.venue ?? null }]);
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
          outlined
          icon="plus"
          label={t(prayers.length === 0 ? 'eid.edit.add' : 'eid.edit.another')}
          onPress={add}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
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
