import { Pressable, StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { type TasbihRing, type TasbihView, tasbihView } from '@/core/companion/prayer-cards';
import { withTasbihTap } from '@/core/companion/tasbih';
import { Card } from '@/src/companion/parts';
import { usePrayerView } from '@/src/companion/use-prayer-view';
import { useSilentSave } from '@/src/companion/use-silent-save';
import { FitText } from '@/src/platform/fit-text';
import { Text } from '@/src/platform/text';
import { device } from '@/src/state/records';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** The words of remembrance after a prayer, counted on three rings. */
export function useTasbihCard() {
  const records = device.use();
  const view = usePrayerView(
    (context, settings, i18n) => tasbihView(context, settings, records, i18n),
    [records],
  );
  return view && <TasbihCard view={view} />;
}

function TasbihCard({ view: { window, heading, rings, footer } }: { view: TasbihView }) {
  const { refused, saveDevice } = useSilentSave();
  return (
    <Card tone="plain" heading={heading} refused={refused} testID="companion.tasbih">
      <View style={styles.rings}>
        {rings.map((ring, index) => (
          <Ring
            key={ring.phrase}
            ring={ring}
            onPress={() => saveDevice((now) => withTasbihTap(now, window, index))}
          />
        ))}
      </View>
      <Text style={[text.fine, styles.centred]}>{footer}</Text>
    </Card>
  );
}

const SIZE = 76;
const LINE = 4;
const RADIUS = (SIZE - LINE) / 2;
const CIRCUMFERENCE = 2 * Math.PI * RADIUS;

function Ring({ ring, onPress }: { ring: TasbihRing; onPress: () => void }) {
  const { t, number } = useI18n();
  const { phrase, count, of, full, current } = ring;
  const ink = full ? color.gold : current ? color.aqua : 'rgba(246, 236, 216, 0.45)';
  const circle = { cx: SIZE / 2, cy: SIZE / 2, r: RADIUS, strokeWidth: LINE, fill: 'none' };
  return (
    <Pressable
      role="button"
      aria-label={t('tasbih.ring', { phrase, count: number(count), of: number(of) })}
      aria-disabled={full}
      disabled={full}
      onPress={onPress}
      testID={`companion.tasbih.${phrase}`}
      style={({ pressed }) => [styles.ring, pressed && { opacity: 0.7 }]}
    >
      <View style={styles.dial}>
        <Svg width={SIZE} height={SIZE} style={styles.fromTop} aria-hidden>
          <Circle {...circle} stroke="rgba(246, 236, 216, 0.14)" />
          {count > 0 && (
            <Circle
              {...circle}
              stroke={ink}
              strokeLinecap="round"
              strokeDasharray={[(CIRCUMFERENCE * count) / of, CIRCUMFERENCE]}
            />
          )}
        </Svg>
        <Text maxFontSizeMultiplier={1.3} style={[text.bigFigure, styles.count, { color: ink }]}>
          {full ? t('tasbih.ring.full') : number(count)}
        </Text>
      </View>
      <FitText scaleCap={1.1} style={[text.chip, styles.phrase]}>
        {phrase}
      </FitText>
      <Text style={text.fine}>{number(of)}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  rings: { flexDirection: 'row', justifyContent: 'space-evenly', gap: 8 },
  ring: { flex: 1, alignItems: 'center', gap: 4 },
  dial: { width: SIZE, height: SIZE, alignItems: 'center', justifyContent: 'center' },
  fromTop: { position: 'absolute', transform: [{ rotate: '-90deg' }] },
  count: { textAlign: 'center' },
  phrase: { alignSelf: 'stretch', textAlign: 'center' },
  centred: { textAlign: 'center' },
});
