import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { REPEAT_COUNTS, REPEAT_MODES } from '@/core/document/terms';
import {
  isRepeating,
  rangeFrom,
  repeatOfAyah,
  repeatSaid,
  repeatStart,
  withFrom,
  withTo,
} from '@/core/player/repeat';
import { PASSAGE_GAP_OPTIONS, type RepeatSetting } from '@/core/player/state';
import { surahName } from '@/core/player/texts';
import { SURAHS } from '@/core/quran/surahs';
import type { Portion } from '@/core/quran/units';
import { Text } from '@/src/platform/text';
import { Button } from '@/src/ui/controls/Button';
import { Chips } from '@/src/ui/controls/Chips';
import { Segmented } from '@/src/ui/controls/Segmented';
import { Stepper } from '@/src/ui/controls/Stepper';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { quran } from './quran';

type Place = { surah: number; cursor: number };
type Props = Place & {
  open: boolean;
  onClose: () => void;
  /** Opens the ayah before it repeats. Set if the sheet is for this ayah, and not for what is playing. */
  toAyah?: () => void;
  /** Gets the choice as a sentence. */
  onSaid?: (text: string) => void;
};

/** Chooses what to repeat, how often, and with how much silence to recite it back. */
export function RepeatSheet({ open, onClose, surah, cursor, toAyah, onSaid }: Props) {
  const i18n = useI18n();
  const { t, number } = i18n;
  const begin = () => (toAyah ? repeatOfAyah(quran.read().repeat) : quran.read().repeat);
  const [repeat, setRepeat] = useState<RepeatSetting>(begin);
  const [wasOpen, setWasOpen] = useState(open);
  if (wasOpen !== open) {
    setWasOpen(open);
    if (open) setRepeat(begin());
  }
  const { what, count, gapMs, range } = repeat;
  const change = (next: Partial<RepeatSetting>) => setRepeat({ ...repeat, ...next });

  const save = () => {
    const next = isRepeating(repeat) ? repeat : { ...repeat, what: 'off' as const, range: null };
    onClose();
    if (isRepeating(next)) toAyah?.();
    quran.setRepeat(next);
    const start = repeatStart(next, quran.read().player, surah, cursor, toAyah !== undefined);
    if (start === 'resume') quran.toggle();
    else if (start) quran.play(start.surah, start.ayah);
    onSaid?.(repeatSaid(next, i18n));
  };
  const gapLabel = (ms: number) => {
    if (ms === 0) return t('player.repeat.gap.none');
    return ms < 0 ? t('player.repeat.gap.same') : t('player.repeat.gap.seconds', { n: number(ms / 1000) });
  };

  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('player.repeat.title')}
      subtitle={t('player.repeat.sub')}
      footer={
        <Button
          testID="repeat.save"
          icon="repeat"
          label={t(isRepeating(repeat) ? 'player.repeat.start' : 'player.repeat.done')}
          onPress={save}
        />
      }
    >
      <View testID="repeat">
        <Label icon="repeat" words={t('player.repeat.what')} />
        <Chips
          label={t('player.repeat.what')}
          value={what}
          onChange={(next) =>
            change({ what: next, range: next === 'range' ? rangeFrom(surah, cursor) : null })
          }
          options={REPEAT_MODES.map((value) => ({ value, label: t(`player.repeat.${value}`) }))}
        />
        {what === 'range' && range && (
          <RangeSteppers range={range} onChange={(next) => change({ range: next })} />
        )}
        <Label icon="hash" words={t('player.repeat.times')} />
        <Segmented
          label={t('player.repeat.times')}
          value={count}
          onChange={(next) => change({ count: next })}
          options={REPEAT_COUNTS.map((value) => ({
            value: value as number,
            label: value ? number(value) : t('player.repeat.untilStop'),
          }))}
        />
        <Label icon="hourglass" words={t('player.repeat.gap')} />
        <Segmented
          label={t('player.repeat.gap')}
          value={gapMs}
          onChange={(next) => change({ gapMs: next })}
          options={PASSAGE_GAP_OPTIONS.map((value) => ({ value: value as number, label: gapLabel(value) }))}
        />
      </View>
    </Sheet>
  );
}

function RangeSteppers({ range, onChange }: { range: Portion; onChange: (range: Portion) => void }) {
  const { t, number } = useI18n();
  const { surah, from, to } = range;
  const count = SURAHS[surah - 1]?.ayahs ?? 1;
  return (
    <View style={styles.range}>
      <View style={styles.end}>
        <Text style={text.help}>{t('player.repeat.fromAyah')}</Text>
        <Stepper
          label={t('player.repeat.from.label')}
          value={from}
          min={1}
          max={count}
          onChange={(ayah) => onChange(withFrom(range, ayah))}
        />
      </View>
      <View style={styles.end}>
        <Text style={text.help}>{t('player.repeat.toAyah')}</Text>
        <Stepper
          label={t('player.repeat.to.label')}
          value={to}
          min={1}
          max={count}
          onChange={(ayah) => onChange(withTo(range, ayah))}
        />
      </View>
      <Text style={[text.detail, styles.line]}>
        {t('player.repeat.range.line', {
          surah: surahName(surah),
          from: number(from),
          to: number(to),
          n: number(to - from + 1),
          count: number(count),
        })}
      </Text>
    </View>
  );
}

const Label = ({ icon, words }: { icon: IconName; words: string }) => (
  <View style={styles.label}>
    <Icon name={icon} size={14} color={color.aqua} />
    <Text style={[text.label, styles.words]}>{words}</Text>
  </View>
);

const styles = StyleSheet.create({
  label: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 22, marginBottom: 10 },
  words: { flexShrink: 1 },
  range: { flexDirection: 'row', flexWrap: 'wrap', gap: 14, marginTop: 16 },
  end: { flexGrow: 1, flexBasis: 168, gap: 6 },
  line: { flexBasis: '100%' },
});
