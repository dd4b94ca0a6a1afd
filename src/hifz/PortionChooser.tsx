import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  openingChoice,
  PORTION_WAYS,
  type PortionChoice,
  reciteParams,
  restOfSurah,
  surahLine,
  unitSummary,
} from '@/core/hifz/portion-choice';
import { unitLabel } from '@/core/hifz/route';
import { ayahsOf, withEdge } from '@/core/player/range';
import { JUZ_COUNT, PAGE_COUNT } from '@/core/quran/units';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { Segmented } from '@/src/ui/controls/Segmented';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { tabular } from '@/src/ui/theme';
import { LinkRow } from './LinkRow';
import { NumberField } from './NumberField';

type ChooserProps = {
  choice: PortionChoice;
  onChange: (change: Partial<PortionChoice>) => void;
  onPick: () => void;
};

const CHOOSE_LABELS = {
  surah: 'hifzR2.portion.pick',
  juz: 'hifzR2.portion.pickJuz',
  page: 'hifzR2.portion.pickPage',
} as const;

/** Chooses what to recite: ayahs of a surah, a juz or a page. */
export function PortionChooser({ choice, onChange, onPick }: ChooserProps) {
  const i18n = useI18n();
  const { t } = i18n;
  const { way } = choice;
  const params = reciteParams(choice);
  const unit = way === 'surah' ? '' : unitLabel(`${way}:${choice[way]}`, i18n);
  const begin = () => {
    if (params) router.push({ pathname: '/hifz/tasmi', params });
    else if (way === 'surah') onPick();
  };
  return (
    <Glass style={styles.card}>
      <Text style={text.label}>{t('hifz.tasmi')}</Text>
      <Segmented
        label={t('hifz.choose')}
        options={PORTION_WAYS.map((each) => ({ value: each, label: t(`hifz.by.${each}`) }))}
        value={way}
        onChange={(next) => onChange({ way: next })}
      />
      {way === 'surah' ? (
        <SurahChoice choice={choice} onChange={onChange} onPick={onPick} />
      ) : (
        <UnitChoice choice={choice}>
          <NumberField
            label={t(`hifz.by.${way}`)}
            value={choice[way]}
            max={way === 'juz' ? JUZ_COUNT : PAGE_COUNT}
            onChange={(n) => onChange({ [way]: n })}
          />
        </UnitChoice>
      )}
      <Button
        icon="mic"
        label={params ? [t('hifz.start'), unit].filter(Boolean).join(' · ') : t(CHOOSE_LABELS[way])}
        disabled={!params && way !== 'surah'}
        onPress={begin}
        testID="hifz.portion.start"
      />
    </Glass>
  );
}

function SurahChoice({ choice: { surah: chosen }, onChange, onPick }: ChooserProps) {
  const i18n = useI18n();
  const { t, count } = i18n;
  const last = settings.use(({ hifz }) => hifz.last);
  const name = chosen ? surahLine(chosen.surah, i18n) : t('hifzR2.portion.pick');
  const edge = (which: 'from' | 'to') => (ayah: number) => {
    if (!chosen) return;
    const { surah, from, to } = withEdge({ ...chosen, whole: false }, which, ayah);
    onChange({ surah: { surah, from, to } });
  };
  return (
    <>
      <LinkRow
        icon="book"
        name={name}
        detail={chosen ? count('ayah', ayahsOf(chosen.surah)) : t('hifzR2.portion.pick.detail')}
        onPress={onPick}
      />
      {chosen && (
        <View style={styles.edges}>
          <NumberField
            label={t('hifz.fromAyah')}
            value={chosen.from}
            max={ayahsOf(chosen.surah)}
            onChange={edge('from')}
          />
          <NumberField
            label={t('hifz.toAyah')}
            value={chosen.to}
            max={ayahsOf(chosen.surah)}
            onChange={edge('to')}
          />
        </View>
      )}
      {(chosen || last) && (
        <View style={styles.chips}>
          {chosen && (
            <SmallButton
              kind="quiet"
              label={t('hifz.whole')}
              onPress={() => onChange({ surah: restOfSurah(chosen.surah) })}
            />
          )}
          {last && (
            <SmallButton
              kind="quiet"
              label={t('hifz.lastRange')}
              onPress={() => onChange({ surah: openingChoice(last).surah })}
            />
          )}
        </View>
      )}
    </>
  );
}

function UnitChoice({ choice, children }: { choice: PortionChoice; children: ReactNode }) {
  const i18n = useI18n();
  const { t } = i18n;
  const summary = unitSummary(choice, i18n);
  return (
    <>
      {children}
      {summary ? (
        <View testID="hifz.portion.summary" style={styles.summary}>
          <Text style={[text.name, tabular]}>{summary.line}</Text>
          {summary.rows.map((row) => (
            <Text key={row} style={text.detail}>
              {row}
            </Text>
          ))}
          {summary.more && <Text style={text.detail}>{summary.more}</Text>}
        </View>
      ) : (
        <Text style={text.help}>{t('hifzR2.portion.pick.detail')}</Text>
      )}
      <Text style={text.fine}>{t('hifz.mushaf')}</Text>
    </>
  );
}

const styles = StyleSheet.create({
  card: { gap: 14, padding: 18 },
  edges: { flexDirection: 'row', flexWrap: 'wrap', gap: 14 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  summary: { gap: 3 },
});
