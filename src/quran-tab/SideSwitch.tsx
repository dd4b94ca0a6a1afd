import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Extrapolation,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
} from 'react-native-reanimated';
import type { QuranSide } from '@/core/document/terms';
import { Text } from '@/src/platform/text';
import { SEGMENT_LABEL_MAX_SCALE } from '@/src/ui/controls/Segmented';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { useLayout } from '@/src/ui/layout';
import { COMPACT_HEIGHT } from '@/src/ui/page';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

const HEIGHT = 54;
const LOW = 46;
const PAD = 4;
const BORDER = 1;
const ICONS = { read: 'book', listen: 'headphones', hifz: 'mic' } as const;

type Props = {
  sides: readonly QuranSide[];
  shown: number;
  position: SharedValue<number>;
  onChange: (side: number) => void;
};

/** Chooses a side of the tab. The light pill moves with the sides themselves. */
export function SideSwitch({ sides, shown, position, onChange }: Props) {
  const { t } = useI18n();
  const { height } = useLayout();
  const [width, setWidth] = useState(0);
  const item = Math.max(0, width - 2 * (PAD + BORDER)) / sides.length;
  const last = sides.length - 1;
  const pill = useAnimatedStyle(() => ({
    transform: [{ translateX: item * Math.min(last, Math.max(0, position.value)) }],
  }));
  return (
    <View
      role="tablist"
      aria-label={t('qtab.side.label')}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[styles.bar, height < COMPACT_HEIGHT && { height: LOW }]}
    >
      {width > 0 && <Animated.View style={[styles.pill, { width: item }, pill]} />}
      {sides.map((side, at) => (
        <Tap
          key={side}
          role="tab"
          testID={`quran.tab.${side}`}
          aria-label={t(`qtab.side.${side}`)}
          aria-selected={at === shown}
          onPress={() => onChange(at)}
          hitSlop={{ top: 4, bottom: 4 }}
          style={styles.item}
          pressedStyle={at !== shown && { opacity: 0.7 }}
        >
          <SideLabel side={side} at={at} position={position} />
          <SideLabel side={side} at={at} position={position} dark />
        </Tap>
      ))}
    </View>
  );
}

type SideLabelProps = { side: QuranSide; at: number; position: SharedValue<number>; dark?: boolean };

/** Each label is drawn twice; the dark one fades in as the light pill comes under it. */
function SideLabel({ side, at, position, dark = false }: SideLabelProps) {
  const { t } = useI18n();
  const tint = dark ? color.night : color.cream2;
  const seen = useAnimatedStyle(() => {
    const under = interpolate(position.value, [at - 0.6, at, at + 0.6], [0, 1, 0], Extrapolation.CLAMP);
    return { opacity: dark ? under : 1 - under };
  });
  return (
    <Animated.View aria-hidden style={[styles.face, dark && StyleSheet.absoluteFill, seen]}>
      <Icon name={ICONS[side]} size={19} color={tint} />
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={SEGMENT_LABEL_MAX_SCALE}
        style={[text.chip, styles.label, { color: tint }]}
      >
        {t(`qtab.side.${side}`)}
      </Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  bar: {
    height: HEIGHT,
    width: '100%',
    maxWidth: 560,
    alignSelf: 'center',
    flexDirection: 'row',
    padding: PAD,
    borderWidth: BORDER,
    borderRadius: HEIGHT / 2,
    borderColor: color.glassEdge,
    backgroundColor: 'rgba(6, 22, 35, 0.7)',
  },
  pill: {
    position: 'absolute',
    top: PAD,
    bottom: PAD,
    left: PAD,
    borderRadius: HEIGHT / 2,
    backgroundColor: color.cream,
  },
  item: { flex: 1 },
  face: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  label: { flexShrink: 1, letterSpacing: 1, textTransform: 'uppercase' },
});
