import { StyleSheet, View } from 'react-native';
import { boxOnStage } from '@/core/stage/falak/marks';
import { useTextScale } from '@/src/ui/display';
import { useI18n } from '@/src/ui/i18n';
import { LiveRegion } from '@/src/ui/LiveRegion';
import { color, font, tabular } from '@/src/ui/theme';
import { StageText } from '../pieces';
import { useFalak } from './FalakProvider';
import { ScreenReaderButton, squareAround } from './ScreenReaderButton';

const CHIP_WIDTH = 180;

/** The Moon's button, and the chip with its Hijri day. */
export function MoonButton() {
  const i18n = useI18n();
  const { moon, moonChip, fit, tapMoon } = useFalak();
  const fontSize = useTextScale()(14);
  if (!moon) return null;
  const { left, top, width, height } = boxOnStage(moon, fit);
  const [x, bottom] = [left + width / 2, top + height];
  const chipHeight = 1.4 * fontSize + 10;
  const below = bottom + 8 + chipHeight <= fit.wordsTop;
  return (
    <>
      <ScreenReaderButton
        testID="home.falak.moon"
        label={i18n.t('stage.falak.moon')}
        onPress={tapMoon}
        box={squareAround(x, (top + bottom) / 2, Math.max(48, width))}
      />
      {moonChip && (
        <LiveRegion
          testID="home.falak.moonChip"
          pointerEvents="none"
          style={[
            styles.chipPlace,
            { left: x - CHIP_WIDTH / 2, top: below ? bottom + 8 : top - 8 - chipHeight },
          ]}
        >
          <View style={styles.chip}>
            <StageText numberOfLines={1} style={[styles.chipText, { fontSize, lineHeight: 1.4 * fontSize }]}>
              {moonChip}
            </StageText>
          </View>
        </LiveRegion>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  chipPlace: { position: 'absolute', width: CHIP_WIDTH, alignItems: 'center' },
  chip: {
    paddingHorizontal: 12,
    paddingVertical: 4,
    borderWidth: 1,
    borderColor: color.glassEdge,
    borderRadius: 10,
    backgroundColor: color.glassQuran,
  },
  chipText: { ...tabular, fontFamily: font.textStrong },
});
