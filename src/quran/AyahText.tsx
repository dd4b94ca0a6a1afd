import { type ComponentProps, useSyncExternalStore } from 'react';
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { scriptLayer } from '@/core/document/layers';
import { type PlainVerse, SCRIPT_LAYER, type Script, scriptVerse, TIED } from '@/core/quran/script-verse';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { color } from '@/src/ui/theme';
import { ARABIC_TEXT } from './arabic-props';
import { SCRIPT_FACES, useQuranFonts } from './fonts';
import { tokenRuns } from './script-text';
import { quranText } from './text';

type Props = Omit<ComponentProps<typeof Text>, 'style' | 'children'> & {
  verse: PlainVerse;
  size: number;
  /** The playing word. Words count from 1, as in recitations. */
  heard?: { ayah: number; word: number } | null;
  /** Words of the first ayah, counted from 0; all others are faint. */
  only?: { from: number; to: number };
  /** Instead of the user's own script. */
  script?: Script;
  style?: StyleProp<TextStyle>;
};

/**
 * Ayahs outside the reader, in the user's script and font, each with its number. Never draws the plain text of the
 * app's tables, since no font sets its signs as a mushaf does. Draws nothing until the text is loaded, which
 * `QuranPreloader` does soon after the start.
 */
export function AyahText(props: Props) {
  const readers = useReadersScript();
  const { script = readers } = props;
  const here = useSyncExternalStore(quranText.subscribe, () => quranText.has(SCRIPT_LAYER[script]));
  return here && <AyahWords {...props} script={script} />;
}

export const useReadersScript = () =>
  settings.use((now) => (scriptLayer(now)?.font === 'indopak' ? 'indopak' : 'madinah'));

/** Loads the fonts, so it is rendered only once there is a text. */
function AyahWords({ verse, size, heard = null, only, script, style, ...text }: Props & { script: Script }) {
  const ready = useQuranFonts();
  const words = scriptVerse(quranText, verse, script);
  if (!words) return null;
  const first = only ? words.index(verse.from, only.from + 1) : -1;
  const faint = (at: number) => only && first >= 0 && (at < first || at >= first + only.to - only.from);
  const { family, leading } = SCRIPT_FACES[script];
  const type = { fontFamily: family, fontSize: size, lineHeight: Math.round(size * leading) };
  return (
    <Text {...text} {...ARABIC_TEXT} style={[styles.words, type, style, !ready && styles.coming]}>
      {tokenRuns(words.tokens, (at) => {
        if (heard && words.isLit(at, heard)) return styles.lit;
        return words.tokens[at].startsWith(TIED) ? styles.number : faint(at) && styles.faint;
      })}
    </Text>
  );
}

const styles = StyleSheet.create({
  words: { writingDirection: 'rtl', textAlign: 'center', color: color.cream },
  lit: { color: color.aqua },
  number: { color: color.gold },
  faint: { color: 'rgba(246, 236, 216, 0.3)' },
  coming: { opacity: 0 },
});
