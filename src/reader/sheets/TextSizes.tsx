import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { QuranSettings } from '@/core/document/document';
import {
  defaultLayer,
  layerDir,
  meaningTranslation,
  scriptLayer,
  transliterationInUse,
} from '@/core/document/layers';
import { QURAN_SIZE_LIMITS } from '@/core/document/terms';
import { withoutNumber } from '@/core/quran/words';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { TextSize } from '@/src/platform/text-size';
import { scriptFamily, useQuranFonts } from '@/src/quran/fonts';
import { ink } from '@/src/quran/inks';
import { quranText, useLayers } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { Slider } from '@/src/ui/controls/Slider';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { StepButton } from '@/src/ui/controls/StepButton';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color, font } from '@/src/ui/theme';
import { directionStyle } from '../direction-style';

type Sizes = QuranSettings['sizes'];
type SizeName = keyof Sizes;

const SIZE_NAMES: readonly SizeName[] = ['arabic', 'translit', 'translation'];
const STEP = 2;
const NAME_WIDTH = 104;
const FIRST_AYAH = [1, 1] as const;

/** A sample of the text, and the three sizes to change. */
export function TextSizes({ stored, onSizes }: { stored: Sizes; onSizes: (sizes: Sizes) => void }) {
  const { t, number } = useI18n();
  const scale = useFontScale();
  const [dragged, setDragged] = useState<Sizes | null>(null);
  const sizes = dragged ?? stored;
  const keep = (next: Sizes) => {
    onSizes(next);
    setDragged(null);
  };
  return (
    <>
      <TextSize value={1}>
        <Sample sizes={sizes} />
      </TextSize>
      {SIZE_NAMES.map((name) => {
        const [least, most] = QURAN_SIZE_LIMITS[name];
        const label = t(`reader.aa.${name}`);
        const step = (way: 1 | -1) => () => {
          const now = settings.read().quran.sizes;
          const next = Math.min(most, Math.max(least, now[name] + way * STEP));
          if (next === now[name]) return false;
          keep({ ...now, [name]: next });
          return true;
        };
        return (
          <View key={name} style={styles.size}>
            <Text style={[text.detail, { width: NAME_WIDTH * scale }]}>{label}</Text>
            <StepButton aria-label={t('reader.aa.smaller', { label })} onStep={step(-1)} style={styles.step}>
              <Text style={[text.chip, { fontSize: 13 }]}>A−</Text>
            </StepButton>
            <Slider
              testID={`aa.size.${name}`}
              label={label}
              value={sizes[name]}
              min={least}
              max={most}
              step={0.5}
              valueText={number(sizes[name])}
              onChange={(value) => setDragged({ ...sizes, [name]: value })}
              onChangeEnd={(value) => keep({ ...sizes, [name]: value })}
              style={styles.slider}
            />
            <StepButton aria-label={t('reader.aa.larger', { label })} onStep={step(1)} style={styles.step}>
              <Text style={[text.chip, { fontSize: 19 }]}>A+</Text>
            </StepButton>
          </View>
        );
      })}
      <SmallButton
        kind="quiet"
        label={t('reader.aa.reset')}
        onPress={() =>
          keep({
            arabic: QURAN_SIZE_LIMITS.arabic[2],
            translit: QURAN_SIZE_LIMITS.translit[2],
            translation: QURAN_SIZE_LIMITS.translation[2],
          })
        }
        style={styles.reset}
      />
    </>
  );
}

function Sample({ sizes }: { sizes: Sizes }) {
  const layers = settings.use((all) => ({
    script: scriptLayer(all),
    translit: [transliterationInUse(all), defaultLayer('transliteration')].find((id) => id !== 'off') ?? '',
    meaning: meaningTranslation(all),
  }));
  useQuranFonts();
  useLayers([layers.script?.id ?? '', 'ar-madinah', layers.translit, layers.meaning]);
  const arabic =
    quranText.ayah(layers.script?.id ?? '', ...FIRST_AYAH) || quranText.ayah('ar-madinah', ...FIRST_AYAH);
  const lines = (size: number, leading = 1.45) => ({
    fontSize: size,
    lineHeight: Math.round(size * leading),
  });
  return (
    <View style={styles.sample}>
      <Text
        style={[styles.arabic, lines(sizes.arabic, 1.9), { fontFamily: scriptFamily(layers.script?.font) }]}
      >
        {withoutNumber(arabic)}
      </Text>
      <Text style={[text.body, lines(sizes.translit), { color: color.cream3 }]}>
        {quranText.ayah(layers.translit, ...FIRST_AYAH)}
      </Text>
      <Text
        style={[
          text.body,
          lines(sizes.translation),
          directionStyle(layerDir(layers.meaning), sizes.translation),
        ]}
      >
        {quranText.ayah(layers.meaning, ...FIRST_AYAH)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  sample: { gap: 8, padding: 16, marginBottom: 8, borderRadius: 20, backgroundColor: ink.card },
  arabic: { textAlign: 'right', writingDirection: 'rtl', color: color.cream, fontFamily: font.arabic },
  size: { flexDirection: 'row', alignItems: 'center', minHeight: 52 },
  step: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  slider: { flex: 1 },
  reset: { alignSelf: 'flex-start', marginTop: 6, marginBottom: 18 },
});
