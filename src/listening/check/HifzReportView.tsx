/*
 * Lays out a recitation report: the counts and summary line, the words that went wrong, a pair of
 * similar verses, and a row for each listed ayah. reportView works out the texts and lists from
 * the report, and the code here adds colours, buttons and Quran text. One recitation player is
 * shared by the hear buttons, and a failure of it is shown as a toast. It serves both a check that
 * has just ended and a saved report.
 */
import { useEffect } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, View, type ViewStyle } from 'react-native';
import type { TasmiAyah, TasmiReport, TasmiWord } from '@/core/hifz/report';
import { PARTING_WORDS, reportView, type TwinVerse } from '@/core/listening/report-view';
import { recitalKey } from '@/core/player/ayah-recite';
import { announce } from '@/src/platform/announce';
import { Text } from '@/src/platform/text';
import { toggleProps } from '@/src/platform/toggle-props';
import type { useAyahRecite } from '@/src/player/use-ayah-recite';
import { useQuranFonts } from '@/src/quran/fonts';
import { tokenRuns } from '@/src/quran/script-text';
import { quranText, useLayers } from '@/src/quran/text';
import { toast } from '@/src/state/toast';
import { Button } from '@/src/ui/controls/Button';
import { TextLink } from '@/src/ui/controls/TextLink';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { MushafText } from '../MushafText';
import { MARK_INK } from './marks';

type Recite = ReturnType<typeof useAyahRecite>;

type HifzReportViewProps = {
  report: TasmiReport;
  recite: Recite;
  stallSeconds: number;
  onOpen: () => void;
  onShare?: () => void;
  /**
   * Without this the drill button is left out, even if reportView suggests ayahs to drill.
   */
  onDrill?: (ayahs: readonly number[]) => void;
};

/**
 * Colours the reason beside a word. A hesitation takes the ink that marks a prompted ayah, so that
 * a prompted word can stand out in gold.
 */
const WORD_INK: Record<TasmiWord['kind'], string> = {
  hesitated: MARK_INK.prompted,
  prompted: color.gold,
  dropped: color.error,
};

/** The report of a recitation from memory. */
export function HifzReportView({
  report,
  recite,
  stallSeconds,
  onOpen,
  onShare,
  onDrill,
}: HifzReportViewProps) {
  const i18n = useI18n();
  const { t } = i18n;
  // Asked for here as well as in TasmiFlow, because SavedReport shows this view without that
  // component.
  useLayers(['ar', 'ar-madinah']);
  useQuranFonts();
  const { failed } = recite;
  // Runs when failed changes, not on each render, so one failure doesn't bring up a new toast
  // whenever the report is drawn again.
  useEffect(() => {
    if (failed) toast(t('hifzR2.sound.failed'));
  }, [failed, t]);
  // The lists steer the layout below: an empty words list hides its whole card, and an ayah with
  // an empty "what" gets a plain row with its mark's name instead of a tinted box with a hear
  // button.
  const { meta, counts, line, words, drill, twin, ayahs } = reportView(report, quranText, stallSeconds, i18n);
  // Announces the summary once when the report appears, and again only if its text changes.
  useEffect(() => announce(line), [line]);
  // The words list and the ayah list both use this. The same ayah can stand in both, and its
  // buttons then switch to "stop" together, since they compare the same key.
  const hear = (ayah: number) => <HearButton surah={report.range.surah} ayah={ayah} recite={recite} />;
  return (
    <>
      <Glass style={styles.card} testID="report">
        <Text style={text.label}>{meta}</Text>
        <View style={styles.counts}>
          {counts.map(({ mark, label, n }) => (
            <View key={mark} accessible aria-label={`${n} ${label}`} style={styles.count}>
              <Text style={[text.bigFigure, { color: mark === 'unheard' ? color.cream3 : MARK_INK[mark] }]}>
                {n}
              </Text>
              <Text style={text.help}>{label}</Text>
            </View>
          ))}
        </View>
        <Text style={text.lead}>{line}</Text>
        <View style={styles.links}>
          <TextLink label={t('hifz.open')} onPress={onOpen} />
          {onShare && <TextLink label={t('hifz.share')} onPress={onShare} />}
        </View>
      </Glass>

      {words.length > 0 && (
        <Glass strip style={styles.card}>
          <Text style={text.label}>{t('hifz.words')}</Text>
          {words.map(({ ayah, text: word, kind, reason }, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
            <View key={at} style={styles.row}>
              <View style={styles.grow}>
                <Text style={text.smallName}>{t('hifz.ayahN', { n: i18n.number(ayah) })}</Text>
                <Text style={[text.detail, { color: WORD_INK[kind] }]}>{reason}</Text>
              </View>
              <MushafText small>{word}</MushafText>
              {hear(ayah)}
            </View>
          ))}
          {drill && onDrill && <Button outlined label={drill.label} onPress={() => onDrill(drill.ayahs)} />}
        </Glass>
      )}

      {twin && (
        <Glass strip style={styles.card}>
          <Text style={text.label}>{twin.title}</Text>
          <Verse verse={twin.home} />
          <View style={styles.rule} />
          <Verse verse={twin.away} />
          <Text style={text.help}>{twin.note}</Text>
        </Glass>
      )}

      <Glass strip style={styles.card}>
        {ayahs.map(({ ayah, mark, title, what, tokens, at }) => (
          <View key={ayah} style={[styles.ayah, what !== '' && [styles.look, MARK_BACKGROUNDS[mark]]]}>
            <View style={styles.row}>
              <View style={[styles.bead, { backgroundColor: MARK_INK[mark] }]} />
              <Text style={[text.smallName, styles.grow]}>
                {title}
                {what !== '' && <Text style={{ color: MARK_INK[mark] }}>{` · ${what}`}</Text>}
              </Text>
              {what === '' ? <Text style={text.help}>{t(`hifz.${mark}`)}</Text> : hear(ayah)}
            </View>
            {tokens.length > 0 && (
              <MushafText small tint={color.cream2}>
                {tokenRuns(tokens, (word) => word === at && { color: MISTAKE_INK[mark] })}
              </MushafText>
            )}
          </View>
        ))}
      </Glass>
    </>
  );
}

/**
 * Takes the three colour channels as text and gives a fill at 10% with a border at 40% of the same
 * colour.
 */
const tint = (rgb: string) => ({ backgroundColor: `rgba(${rgb}, 0.1)`, borderColor: `rgba(${rgb}, 0.4)` });
/**
 * Marks without an entry give undefined, which React Native ignores in a style list, so such a box
 * has no tint of its own.
 */
const MARK_BACKGROUNDS: Partial<Record<TasmiAyah['mark'], ViewStyle>> = {
  prompted: tint('217, 146, 42'),
  corrected: tint('239, 122, 100'),
};

/**
 * Colours the single word at the ayah's "at" position. Undefined leaves that word in the tint of
 * the text around it.
 */
const MISTAKE_INK: Record<TasmiAyah['mark'], string | undefined> = {
  clean: undefined,
  unheard: undefined,
  prompted: color.gold,
  corrected: color.error,
};

/**
 * Shows one of the two similar verses, with the part they share and the words right after it set
 * apart from the rest.
 */
function Verse({ verse: { label, tokens, shared } }: { verse: TwinVerse }) {
  // Without a shared part, this range makes both tests in styleOf fail for every position: none is
  // >= Infinity, and -Infinity plus PARTING_WORDS is still -Infinity. The verse then stays in its
  // plain tint.
  const [first, last] = shared ?? [Infinity, -Infinity];
  // Both ends of the shared range are included. With shared [2, 5] and a PARTING_WORDS of 3, words
  // 2 to 5 would be lighter and words 6 to 8 gold and underlined, while words 0, 1 and 9 onwards
  // would keep the tint.
  const styleOf = (at: number) => {
    if (at >= first && at <= last) return { color: color.cream2 };
    return at > last && at <= last + PARTING_WORDS && styles.parting;
  };
  return (
    <View>
      <Text style={text.label}>{label}</Text>
      <MushafText small tint={color.cream3}>
        {tokenRuns(tokens, styleOf)}
      </MushafText>
    </View>
  );
}

/**
 * Plays or stops a single ayah, which is why toggle gets the same number as start and end. The
 * circle is 38 wide, and hitSlop adds 6 on each side, so it can be touched across 50.
 */
function HearButton({ surah, ayah, recite }: { surah: number; ayah: number; recite: Recite }) {
  const { t, number } = useI18n();
  // The player is shared, so a status other than idle isn't enough: the key must also be this
  // ayah's, or each button would show "stop" at once.
  const active = recite.status !== 'idle' && recite.key === recitalKey(surah, ayah);
  // While the sound is fetched, a spinner replaces the icon, but the button can still be pressed
  // and calls toggle.
  const fetching = active && recite.status === 'fetching';
  return (
    <Pressable
      role="button"
      aria-label={t('hifz.hear', { n: number(ayah) })}
      aria-busy={fetching}
      {...toggleProps(active)}
      hitSlop={6}
      onPress={() => recite.toggle(surah, ayah, ayah)}
      style={({ pressed }) => [styles.hear, pressed && { opacity: 0.7 }]}
    >
      {fetching ? (
        <ActivityIndicator size="small" color={color.aqua} />
      ) : (
        <Icon name={active ? 'stop' : 'play'} size={14} color={color.aqua} />
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  card: { padding: 20, gap: 16 },
  counts: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: 12 },
  count: { gap: 2 },
  links: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 38 },
  grow: { flex: 1 },
  rule: { height: 1, backgroundColor: color.glassEdge },
  parting: { color: color.gold, textDecorationLine: 'underline' },
  ayah: { gap: 2 },
  look: { marginHorizontal: -9, paddingVertical: 6, paddingHorizontal: 8, borderWidth: 1, borderRadius: 14 },
  bead: { width: 10, height: 10, borderRadius: 5 },
  hear: {
    width: 38,
    height: 38,
    borderRadius: 19,
    borderWidth: 1,
    borderColor: color.aqua,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
