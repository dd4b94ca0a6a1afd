import { router, Stack } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  openingChoice,
  PORTION_WAYS,
  type PortionChoice,
  recitedDays,
  reciteParams,
  restOfSurah,
  surahLine,
  unitSummary,
} from '@/core/hifz/portion-choice';
import { portionText, unitLabel } from '@/core/hifz/route';
import { ayahsOf, withEdge } from '@/core/player/range';
import { JUZ_COUNT, PAGE_COUNT } from '@/core/quran/units';
import { Text } from '@/src/platform/text';
import { SurahPicker } from '@/src/quran/SurahPicker';
import { Scene } from '@/src/stage/Scene';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { Segmented } from '@/src/ui/controls/Segmented';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { usePage } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { useHifzDay } from './hifz';
import { LinkRow } from './LinkRow';
import { NumberField } from './NumberField';

const SESSIONS_SHOWN = 5;

/** Chooses what to recite from memory to the listener. */
export function PortionScreen() {
  const i18n = useI18n();
  const { t, number, date } = i18n;
  const { bottom } = useSafeAreaInsets();
  const page = usePage();
  const { sessions, day } = useHifzDay();
  const last = settings.use(({ hifz }) => hifz.last);
  const [choice, setChoice] = useState(() => openingChoice(last));
  const [picking, setPicking] = useState(false);
  const change = (next: Partial<PortionChoice>) => setChoice((now) => ({ ...now, ...next }));
  const days = recitedDays(sessions, day);
  if (picking) {
    return (
      <View style={styles.screen}>
        <Stack.Screen options={{ title: t('hifz.pickSurah') }} />
        <Scene dim />
        <View style={[page, styles.picker]}>
          <SurahPicker
            current={choice.surah?.surah}
            bottom={bottom + 24}
            onPick={(surah, ayah) => {
              change({ surah: restOfSurah(surah, ayah) });
              setPicking(false);
            }}
          />
        </View>
      </View>
    );
  }
  return (
    <View testID="hifz.portion" style={styles.screen}>
      <Stack.Screen options={{ title: t('hifz.choose') }} />
      <Scene dim />
      <ScrollView contentContainerStyle={[page, styles.page, { paddingBottom: bottom + 32 }]}>
        <Text style={text.lead}>{t('hifz.help')}</Text>
        {sessions.length > 0 && <Fortnight days={days} />}
        <LinkRow
          icon="mic"
          name={t('hifz.find')}
          detail={t('hifz.find.help')}
          onPress={() => router.push({ pathname: '/hifz/tasmi', params: { find: '1' } })}
        />
        <Chooser choice={choice} onChange={change} onPick={() => setPicking(true)} />
        {sessions.length > 0 && (
          <>
            <Text role="heading" aria-level={2} style={text.label}>
              {t('hifz.sessions')}
            </Text>
            {sessions.slice(0, SESSIONS_SHOWN).map(({ id, report }) => (
              <LinkRow
                key={id}
                icon="clock"
                name={portionText(report.range, i18n)}
                detail={`${date(new Date(report.at))} · ${(['clean', 'prompted', 'corrected'] as const)
                  .map((mark) => `${number(report[mark])} ${t(`hifz.${mark}`)}`)
                  .join(', ')}`}
                onPress={() => router.push({ pathname: '/hifz/session', params: { id } })}
              />
            ))}
          </>
        )}
        <LinkRow
          icon="mic"
          name={t('contrib.title')}
          detail={t('contrib.row.help')}
          onPress={() => router.push('/hifz/contribute')}
        />
        <Text style={text.fine}>{`${t('listen.disclaimer')}\n${t('listen.credit')}`}</Text>
      </ScrollView>
    </View>
  );
}

function Fortnight({ days }: { days: readonly boolean[] }) {
  const { t, number } = useI18n();
  const recited = days.filter(Boolean).length;
  return (
    <Glass strip style={styles.card}>
      <Text style={text.name}>{t('hifz.fortnight', { n: number(recited), of: number(days.length) })}</Text>
      <Text style={text.help}>{t('hifz.fortnight.help')}</Text>
      <View aria-hidden style={styles.days}>
        {days.map((on, at) => (
          <View
            // biome-ignore lint/suspicious/noArrayIndexKey: a day is its place
            key={at}
            style={[styles.day, on && (at === days.length - 1 ? styles.today : styles.recited)]}
          />
        ))}
      </View>
    </Glass>
  );
}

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

function Chooser({ choice, onChange, onPick }: ChooserProps) {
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

const DAY_SIZE = 14;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  picker: { flex: 1, paddingTop: 12 },
  page: { paddingTop: 18, gap: 14 },
  card: { gap: 14, padding: 18 },
  days: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, width: 7 * (DAY_SIZE + 8) },
  day: {
    width: DAY_SIZE,
    height: DAY_SIZE,
    borderWidth: 1,
    borderRadius: DAY_SIZE / 2,
    borderColor: color.cream3,
  },
  recited: { borderColor: color.aqua, backgroundColor: color.aqua },
  today: { borderColor: color.gold, backgroundColor: color.gold },
  edges: { flexDirection: 'row', flexWrap: 'wrap', gap: 14 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  summary: { gap: 3 },
});
