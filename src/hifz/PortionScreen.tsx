import { router, Stack } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { openingChoice, type PortionChoice, recitedDays, restOfSurah } from '@/core/hifz/portion-choice';
import { portionText } from '@/core/hifz/route';
import { Text } from '@/src/platform/text';
import { SurahPicker } from '@/src/quran/SurahPicker';
import { Scene } from '@/src/stage/Scene';
import { settings } from '@/src/state/settings';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { usePageStyle } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { useSecondTapGuard } from '@/src/ui/use-second-tap-guard';
import { useHifzDay } from './hifz';
import { LinkRow } from './LinkRow';
import { PortionChooser } from './PortionChooser';

const SESSIONS_SHOWN = 5;

/** Lets the user choose what to recite from memory while the app checks. */
export function PortionScreen() {
  const i18n = useI18n();
  const { t, number, date } = i18n;
  const { bottom } = useSafeAreaInsets();
  const page = usePageStyle();
  const { sessions, day } = useHifzDay();
  const last = settings.use(({ hifz }) => hifz.last);
  const [choice, setChoice] = useState(() => openingChoice(last));
  const [picking, setPicking] = useState(false);
  const change = (next: Partial<PortionChoice>) => setChoice((now) => ({ ...now, ...next }));
  const days = recitedDays(sessions, day);
  const guard = useSecondTapGuard([picking], true);
  if (picking) {
    return (
      <View {...guard} style={styles.screen}>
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
    <View testID="hifz.portion" {...guard} style={styles.screen}>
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
        <PortionChooser choice={choice} onChange={change} onPick={() => setPicking(true)} />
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
});
