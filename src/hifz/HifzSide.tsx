import { router } from 'expo-router';
import { useContext, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { HifzDay } from '@/core/hifz/day';
import {
  hifzSurahRows,
  lessonCard,
  type RevisionRow,
  revisionRows,
  tomorrowLine,
} from '@/core/hifz/side-view';
import { Text } from '@/src/platform/text';
import { SurahCardHead, useSignsFit } from '@/src/quran/Names';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { useLayout } from '@/src/ui/layout';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { ListeningAidContext } from './aid';
import { useHifzDay } from './hifz';
import { JuzMap } from './JuzMap';
import { JuzSheet } from './JuzSheet';
import { Badge, Divider, Hero, hifzStrip, Name, PercentBar, RoundIconButton } from './parts';
import { ReciteAny } from './ReciteAny';
import { SetupSheet } from './SetupSheet';
import { Welcome } from './Welcome';

/** The Quran tab's side for memorising: today's lesson and revision, and how much is learned. */
export function HifzSide() {
  const setUp = settings.use(({ hifz }) => hifz.setup);
  const [choosing, setChoosing] = useState(false);
  const { Check } = useContext(ListeningAidContext);
  const openSetup = () => setChoosing(true);
  return (
    <View testID="hifz.side">
      {setUp ? <Hub onSetup={openSetup} /> : <Welcome onSetup={openSetup} />}
      {Check && !setUp && <ReciteAny />}
      <SetupSheet open={choosing} onClose={() => setChoosing(false)} />
    </View>
  );
}

function Hub({ onSetup }: { onSetup: () => void }) {
  const { wide } = useLayout();
  const day = useHifzDay();
  const [juz, setJuz] = useState<number | null>(null);
  const { Check } = useContext(ListeningAidContext);
  return (
    <>
      <View style={wide && styles.columns}>
        <View style={wide && styles.column}>
          <LessonCard day={day} onSetup={onSetup} />
          <Revision day={day} />
          {Check && <ReciteAny />}
        </View>
        <View style={wide && styles.column}>
          <JuzMap lessons={day.lessons} onOpen={setJuz} first={wide} />
        </View>
      </View>
      <Surahs day={day} />
      <JuzSheet juz={juz} lessons={day.lessons} onClose={() => setJuz(null)} />
    </>
  );
}

function LessonCard({ day, onSetup }: { day: HifzDay; onSetup: () => void }) {
  const i18n = useI18n();
  const { t } = i18n;
  const repeats = settings.use(({ hifz }) => hifz.repeats);
  const { kicker, title, detail, start } = lessonCard(day, repeats, i18n);
  return (
    <Hero>
      <SurahCardHead kicker={kicker} tint={color.gold} title={title} surah={day.lesson?.surah} />
      <Text style={[text.lead, tabular]}>{detail}</Text>
      <View style={styles.buttons}>
        {start ? (
          <Button
            icon="play"
            label={start}
            onPress={() => openLesson('new')}
            style={styles.grow}
            testID="hifz.lesson"
          />
        ) : (
          <View style={styles.grow} />
        )}
        <RoundIconButton
          icon="gear"
          label={t('hifzSide.lesson.settings')}
          onPress={onSetup}
          testID="hifz.setup"
        />
      </View>
    </Hero>
  );
}

const openLesson = (kind: 'new' | 'recent' | 'old') =>
  router.push({ pathname: '/hifz/lesson', params: { kind } });

function Revision({ day }: { day: HifzDay }) {
  const i18n = useI18n();
  const { t } = i18n;
  const terms = settings.use(({ hifz }) => hifz.terms);
  const tomorrow = tomorrowLine(day, i18n);
  return (
    <>
      <Divider>{t('hifzSide.keep')}</Divider>
      <View style={styles.rows}>
        {revisionRows(day, terms, i18n).map((row) => (
          <RevisionPart key={row.kind} {...row} />
        ))}
        {tomorrow !== '' && (
          <View testID="hifz.tomorrow" style={styles.tomorrow}>
            <Text style={text.detail}>
              <Text style={text.smallName}>{t('hifzSide.tomorrow')}</Text>
              {`  ${tomorrow}`}
            </Text>
          </View>
        )}
      </View>
    </>
  );
}

function RevisionPart({ kind, name, term, body, done, open }: RevisionRow) {
  const { t } = useI18n();
  const active = open && !done;
  return (
    <Tap
      aria-label={[name, done && t('hifzSide.part.done'), body].filter(Boolean).join('. ')}
      aria-disabled={!active}
      disabled={!active}
      onPress={() => openLesson(kind)}
      testID={`hifz.${kind}`}
      style={[styles.part, !open && styles.faded]}
      pressedStyle={{ opacity: 0.7 }}
    >
      <Badge icon={kind === 'recent' ? 'clock' : 'layers'} done={done} />
      <View style={styles.words}>
        <Name name={name} term={term} dim={done} />
        <Text style={text.detail}>{body}</Text>
      </View>
      {active && <Icon name="chevronRight" size={18} color={color.cream3} />}
    </Tap>
  );
}

function Surahs({ day: { lessons, lesson } }: { day: HifzDay }) {
  const i18n = useI18n();
  const { kind } = useLayout();
  const hasRoom = useSignsFit();
  const { title, rows } = useMemo(() => hifzSurahRows({ lessons, lesson }, i18n), [lessons, lesson, i18n]);
  return (
    <>
      <Divider>{title}</Divider>
      <View testID="hifz.surahs" style={styles.surahs}>
        {rows.map(({ portion, name, percent, count }) => (
          <View
            key={portion.surah}
            accessible
            aria-label={`${name}, ${count}`}
            role="group"
            style={[styles.surah, { width: kind === 'tablet' ? '48.5%' : '100%' }]}
          >
            <Text numberOfLines={1} style={[text.smallName, styles.surahName]}>
              {name}
            </Text>
            {hasRoom && (
              <View style={styles.surahBar}>
                <PercentBar percent={percent} />
              </View>
            )}
            <Text style={[text.detail, styles.count]}>{count}</Text>
          </View>
        ))}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: 10, marginTop: 14 },
  grow: { flex: 1 },
  columns: { flexDirection: 'row', gap: 32 },
  column: { flex: 1, minWidth: 0 },
  rows: { gap: 8 },
  part: {
    minHeight: 68,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    ...hifzStrip,
  },
  faded: { opacity: 0.6 },
  words: { flex: 1, gap: 2 },
  tomorrow: { paddingHorizontal: 14, paddingTop: 4 },
  surahs: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between' },
  surah: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: color.glassEdge,
  },
  surahName: { flex: 1 },
  surahBar: { flex: 1 },
  count: { minWidth: 62, textAlign: 'right' },
});
