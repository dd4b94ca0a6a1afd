import type { StyleProp, TextStyle } from 'react-native';
import { Text } from 'react-native';
import type { Settings } from '@/core/document/document';
import { scriptLayer } from '@/core/document/layers';
import { tokenPieces } from '@/core/quran/script-verse';
import type { QuranText } from '@/core/quran/text';
import { withNumberTied } from '@/core/quran/words';
import { MUSHAF_FONT, scriptFamily } from './fonts';

/** An ayah in the user's script, or in the mushaf's while that one loads. */
export function scriptAyah(text: QuranText, settings: Settings, surah: number, ayah: number) {
  const script = scriptLayer(settings);
  const own = script && text.ayah(script.id, surah, ayah);
  if (own) return { body: withNumberTied(own), family: scriptFamily(script.font) };
  return { body: text.ayah('ar-madinah', surah, ayah), family: MUSHAF_FONT };
}

/** Draws the tokens of `core/quran/script-verse.ts`, each with a style of its own. */
export const tokenRuns = (
  tokens: readonly string[],
  styleOf?: (index: number) => StyleProp<TextStyle>,
  from?: number,
  to?: number,
) =>
  tokenPieces(tokens, from, to).map(({ i, text }) => (
    <Text key={i} style={styleOf?.(i)}>
      {text}
    </Text>
  ));
