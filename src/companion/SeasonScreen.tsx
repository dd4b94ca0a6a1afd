import { Stack, useLocalSearchParams } from 'expo-router';
import type { PropsWithChildren } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isFastPaused } from '@/core/companion/fast-records';
import type { JumuahView } from '@/core/companion/jumuah-view';
import type { RamadanView } from '@/core/companion/ramadan-view';
import { seasonPage } from '@/core/companion/season-page';
import type { EidPanelExtra, SeasonCardView, TimeRow } from '@/core/companion/season-view';
import { FitText } from '@/src/platform/fit-text';
import { openLink } from '@/src/platform/links';
import { Text } from '@/src/platform/text';
import { Scene } from '@/src/stage/Scene';
import { openReader } from '@/src/state/openers';
import { person } from '@/src/state/records';
import { blessed } from '@/src/ui/blessed';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { PrayerIcon } from '@/src/ui/icons/Icon';
import { usePageStyle } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { usePrayerView } from './use-prayer-view';

/** The page of the current season: Ramadan, an Eid, a fast or the coming Friday. `of=friday` always shows Friday. */
export function SeasonScreen() {
  const { bottom } = useSafeAreaInsets();
  const page = usePageStyle();
  const friday = useLocalSearchParams<{ of?: string }>().of === 'friday';
  const records = person.use();
  const shown = usePrayerView(
    (context, settings, i18n) =>
      seasonPage(context, settings, i18n, {
        friday,
        fastPaused: isFastPaused(context.at, settings, records),
      }),
    [friday, records],
  );
  return (
    <View style={styles.screen}>
      <Scene dim />
      {shown && (
        <ScrollView
          testID={`season.${shown.kind}`}
          contentContainerStyle={[page, styles.page, { paddingBottom: 32 + bottom }]}
        >
          <Stack.Screen options={{ title: shown.title }} />
          {shown.kind === 'ramadan' && <Ramadan view={shown.view} />}
          {shown.kind === 'season' && <Season view={shown.view} />}
          {shown.kind === 'jumuah' && <Jumuah view={shown.view} />}
        </ScrollView>
      )}
    </View>
  );
}

/** Limits the text size, as three tiles stand side by side. */
const TILE_MAX_SCALE = 1.25;

function Ramadan({ view: { label, day, hero, tiles, nights, goal } }: { view: RamadanView }) {
  return (
    <>
      <View>
        <Text style={[text.label, styles.centred, styles.gold]}>{label}</Text>
        <Text role="heading" style={[text.heading, tabular, styles.centred, styles.gold]}>
          {day}
        </Text>
      </View>
      {hero && (
        <Glass style={styles.hero}>
          <Text style={text.label}>{hero.label}</Text>
          <FitText style={[text.bigFigure, styles.heroTime]}>{hero.time}</FitText>
          <Text style={text.lead}>
            {hero.line.map((part) => (
              <Text key={part.text} style={part.value && styles.gold}>
                {part.text}
              </Text>
            ))}
          </Text>
        </Glass>
      )}
      {tiles.length > 0 && (
        <View style={styles.tiles}>
          {tiles.map(({ icon, label, time }) => (
            <Glass strip key={icon} style={styles.tile}>
              <PrayerIcon name={icon} width={30} color={color.aqua} />
              <Text maxFontSizeMultiplier={TILE_MAX_SCALE} style={[text.help, styles.centred]}>
                {label}
              </Text>
              <Text maxFontSizeMultiplier={TILE_MAX_SCALE} style={[text.figure, styles.centred]}>
                {time}
              </Text>
            </Glass>
          ))}
        </View>
      )}
      {nights && <Text style={[text.lead, styles.centred, styles.gold]}>{nights}</Text>}
      {goal && <Text style={[text.lead, styles.centred]}>{goal}</Text>}
    </>
  );
}

const Season = ({ view: { title, subtitle, notes, panel, eid } }: { view: SeasonCardView }) => (
  <>
    <Head title={title} subtitle={subtitle} />
    <Times {...panel} />
    {eid && <EidPlace {...eid} />}
    {notes.map((note) => (
      <Note key={note.title} {...note} />
    ))}
  </>
);

function EidPlace({ place, address, directions }: EidPanelExtra) {
  const { t } = useI18n();
  return (
    <Glass strip style={styles.note}>
      <Text style={text.name}>{place}</Text>
      {address && <Text style={text.detail}>{address}</Text>}
      {directions && (
        <Pressable
          role="button"
          aria-label={t('eid.directions')}
          onPress={() => openLink(directions)}
          style={({ pressed }) => [styles.link, pressed && { opacity: 0.7 }]}
        >
          <Text style={text.link}>{t('eid.directions')} ›</Text>
        </Pressable>
      )}
    </Glass>
  );
}

function Jumuah({ view: { title, subtitle, kahf, salawat, masjid } }: { view: JumuahView }) {
  const { t } = useI18n();
  return (
    <>
      <Head title={title} subtitle={subtitle} />
      <Times {...masjid} />
      <Pressable
        role="button"
        aria-label={kahf.title}
        onPress={() => openReader({ n: '18', ayah: '1', from: 'kahf' })}
        style={({ pressed }) => pressed && { opacity: 0.85 }}
      >
        <Note {...kahf}>
          <Text style={text.link}>{t('jumuah.openKahf')} ›</Text>
        </Note>
      </Pressable>
      <Note {...salawat} source={salawat.reference} />
    </>
  );
}

const Head = ({ title, subtitle }: { title: string; subtitle: string }) => (
  <View>
    <Text role="heading" style={[text.heading, styles.centred]}>
      {title}
    </Text>
    <Text style={[text.lead, styles.centred, tabular]}>{subtitle}</Text>
  </View>
);

type NoteProps = PropsWithChildren<{ title: string; label: string; body: string; source?: string }>;

const Note = ({ title, label, body, source, children }: NoteProps) => (
  <Glass strip style={styles.note}>
    <Text style={text.label}>{blessed(label)}</Text>
    <Text style={text.cardTitle}>{title}</Text>
    <Text style={text.lead}>{blessed(body)}</Text>
    {source && <Text style={text.fine}>{source}</Text>}
    {children}
  </Glass>
);

/** One time a line; the prayer that the user goes to stands out. */
const Times = ({ title, rows }: { title: string; rows: readonly TimeRow[] }) =>
  rows.length > 0 && (
    <Glass strip style={styles.note}>
      <Text role="heading" aria-level={2} aria-label={title} style={text.label}>
        {title}
      </Text>
      {rows.map(({ label, time, going }) => (
        <View
          key={`${label} ${time}`}
          accessible
          role="group"
          aria-label={`${label}, ${time}`}
          style={styles.row}
        >
          <Text style={[text.name, styles.rowLabel, going && styles.gold]}>{label}</Text>
          <Text style={[text.figure, going && styles.gold]}>{time}</Text>
        </View>
      ))}
    </Glass>
  );

const styles = StyleSheet.create({
  screen: { flex: 1 },
  page: { paddingTop: 18, gap: 16 },
  centred: { textAlign: 'center' },
  gold: { color: color.gold },
  hero: { alignItems: 'center', gap: 4, padding: 22 },
  heroTime: { fontSize: 48, lineHeight: 56 },
  tiles: { flexDirection: 'row', gap: 12 },
  tile: { flex: 1, alignItems: 'center', gap: 4, paddingVertical: 16, paddingHorizontal: 8 },
  note: { gap: 6, paddingVertical: 16, paddingHorizontal: 18 },
  row: { minHeight: 32, flexDirection: 'row', alignItems: 'center', gap: 14 },
  rowLabel: { flex: 1 },
  link: { minHeight: 44, justifyContent: 'center' },
});
