import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { LessonEntry } from '@/core/hifz/document';
import { knownSwitch, type PortionRow, portionRow } from '@/core/hifz/side-view';
import { rangeLabel } from '@/core/hifz/texts';
import { SURAHS } from '@/core/quran/surahs';
import { JUZ_NAMES, juzPortions, type Portion } from '@/core/quran/units';
import { Text } from '@/src/platform/text';
import { toast } from '@/src/state/toast';
import { Switch } from '@/src/ui/controls/Switch';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { hifz } from './hifz';
import { PercentBar } from './parts';

type Props = { juz: number | null; lessons: readonly LessonEntry[]; onClose: () => void };

/** Lets the user mark what they already know of a juz. */
export function JuzSheet({ juz, lessons, onClose }: Props) {
  const { t, number } = useI18n();
  const [shown, setShown] = useState(juz);
  if (juz !== null && juz !== shown) setShown(juz); // keeps the texts while the sheet slides out
  const portions = useMemo(() => (shown ? juzPortions(shown) : []), [shown]);
  const whole = t('hifzSide.juz.whole');
  return (
    <Sheet
      open={juz !== null}
      onClose={onClose}
      title={shown ? t('hifz.juz', { n: number(shown) }) : ''}
      subtitle={t('hifzSide.juz.sub', { name: JUZ_NAMES[(shown ?? 1) - 1].name })}
    >
      <View style={[styles.row, styles.whole]}>
        <Text style={[text.name, styles.words]}>{whole}</Text>
        <Known portions={portions} lessons={lessons} label={whole} juz={shown ?? undefined} />
      </View>
      {portions.map((portion) => (
        <PortionLine key={portion.surah} portion={portion} lessons={lessons} />
      ))}
      <Text style={[text.help, styles.note]}>{t('hifzSide.juz.note')}</Text>
    </Sheet>
  );
}

type LineProps = { portion: Portion; lessons: readonly LessonEntry[] };

function PortionLine({ portion, lessons }: LineProps) {
  const i18n = useI18n();
  const { t, number } = i18n;
  const { name, percent, count }: PortionRow = portionRow(lessons, portion, i18n);
  const { surah, from, to } = portion;
  const all = from === 1 && to === SURAHS[surah - 1].ayahs;
  return (
    <View style={styles.row}>
      <View style={styles.words}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={[text.smallName, styles.words]}>
            {name}
            {!all && <Text style={text.detail}>{`  ${number(from)}–${number(to)}`}</Text>}
          </Text>
          <Text style={text.detail}>{count}</Text>
        </View>
        <PercentBar percent={percent} />
      </View>
      <Known
        portions={[portion]}
        lessons={lessons}
        label={t('hifzSide.juz.know', { portion: all ? name : rangeLabel(portion, i18n) })}
      />
    </View>
  );
}

type KnownProps = {
  portions: readonly Portion[];
  lessons: readonly LessonEntry[];
  label: string;
  juz?: number;
};

function Known({ portions, lessons, label, juz }: KnownProps) {
  const { t } = useI18n();
  const { on, fixed } = knownSwitch(lessons, portions);
  const flip = () => hifz.setKnown(portions, !on, juz) || toast(t('settingsR3.saveFailed'));
  return <Switch on={on} label={label} onPress={fixed ? undefined : flip} />;
}

const styles = StyleSheet.create({
  row: {
    minHeight: 58,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 18,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: color.glassEdge,
  },
  whole: { minHeight: 64 },
  words: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 10, marginBottom: 7 },
  note: { marginTop: 16, marginBottom: 8 },
});
