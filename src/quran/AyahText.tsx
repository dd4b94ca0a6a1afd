import { type ComponentProps, useSyncExternalStore } from 'react';
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { scriptLayer } from '@/core/document/layers';
import { type PlainVerse, SCRIPT_LAYER, scriptVerse } from '@/core/quran/script-verse';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { color } from '@/src/ui/theme';
import { SCRIPT_FACES, useQuranFonts } from './fonts';
import { tokenRuns } from './script-text';
import { quranText } from './text';

type Props = Omit<ComponentProps<typeof Text>, 'style' | 'children'> & {
  verse: PlainVerse;
  size: number;
  /** The word that is heard, from 1 as recitations count. */
  heard?: { ayah: number; word: number } | null;
  style?: StyleProp<TextStyle>;
};

/**
 * Ayahs on any screen but the reader's own: in the reader's script and font, each with its number. The plain text of
 * the app's tables is never drawn, for no font sets its signs as a mushaf does. It waits for the text without asking:
 * the app brings it soon after its start.
 */
export function AyahText(props: Props) {
  const script = useReadersScript();
  const here = useSyncExternalStore(quranText.subscribe, () => quranText.has(SCRIPT_LAYER[script]));
  return here && <Words {...props} script={script} />;
}

export const useReadersScript = () =>
  settings.use((now) => (scriptLayer(now)?.font === 'indopak' ? 'indopak' : 'madinah'));

/** Asks for the fonts, so it is drawn only when there is something to draw. */
function Words({
  verse,
  size,
  heard = null,
  script,
  style,
  ...text
}: Props & { script: ReturnType<typeof useReadersScript> }) {
  const ready = useQuranFonts();
  const words = scriptVerse(quranText, verse, script);
  if (!words) return null;
  const lit = heard ? words.index(heard.ayah, heard.word) : -1;
  const { family, leading } = SCRIPT_FACES[script];
  const type = { fontFamily: family, fontSize: size, lineHeight: Math.round(size * leading) };
  return (
    <Text {...text} {...ARABIC} style={[styles.words, type, style, !ready && styles.coming]}>
      {tokenRuns(words.tokens, (at) => at === lit && styles.lit)}
    </Text>
  );
}

const ARABIC = { dir: 'rtl', lang: 'ar' };

const styles = StyleSheet.create({
  words: { writingDirection: 'rtl', textAlign: 'center', color: color.cream },
  lit: { color: color.aqua },
  coming: { opacity: 0 },
});
