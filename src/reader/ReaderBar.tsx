import { useState } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { ReadMode } from '@/core/document/terms';
import { clamp } from '@/core/numbers';
import { placeLine } from '@/core/quran/pages';
import { SURAHS } from '@/core/quran/surahs';
import type { AyahRef } from '@/core/quran/units';
import { barOverflow, READER_BAR, READER_BAR_FADE } from '@/core/reader/bar';
import { useBack } from '@/src/platform/back';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { inertProps } from '@/src/platform/inert';
import { Text } from '@/src/platform/text';
import { toggleProps } from '@/src/platform/toggle-props';
import { ink } from '@/src/quran/inks';
import { useReducedMotion } from '@/src/ui/display';
import { fadeStyle } from '@/src/ui/fade-style';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { useLayout } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color, font, panel } from '@/src/ui/theme';
import type { BarItem } from './use-bar-items';

type Props = {
  place: AyahRef;
  /** In page mode. */
  page?: number;
  mode: ReadMode;
  shown: boolean;
  items: readonly BarItem[];
  /** Beside the list on a tablet. The first button then gives the reader the whole window instead of leaving it. */
  inPane: boolean;
  onLeave: () => void;
  onMode: (mode: ReadMode) => void;
  onTitle: () => void;
};

const SIZES = {
  phone: { pad: 2, gap: 0, button: 44, mode: 36 },
  tablet: { pad: 12, gap: 4, button: 44, mode: 36 },
};
export const BARS_FADE_MS = 300;
/** Larger words wouldn't fit into the bar's height. */
const MAX_FONT_SCALE = 1.3;

/** The reader's top bar. Items that the title leaves no room for go into a menu. */
export function ReaderBar(props: Props) {
  const { place, page, mode, shown, inPane, onLeave, onMode, onTitle } = props;
  const i18n = useI18n();
  const { t } = i18n;
  const { kind, width } = useLayout();
  const { top, left, right } = useSafeAreaInsets();
  const reducedMotion = useReducedMotion();
  const size = SIZES[kind];
  const [title, setTitle] = useState(0);
  const [menu, setMenu] = useState(false);
  useBack(menu, () => setMenu(false));

  const side = { paddingLeft: size.pad + (inPane ? 0 : left), paddingRight: size.pad + right };
  const items = props.items.map((item) => ({ ...item, width: size.button + size.gap }));
  const room =
    width - side.paddingLeft - side.paddingRight - size.button - (2 * size.mode + 8) - 2 * size.gap;
  const away = barOverflow(room, title + 1, items, size.button + size.gap);
  if (menu && (!shown || away.length === 0)) setMenu(false);
  const { name } = SURAHS[place.surah - 1];
  const scale = clamp(useFontScale(), 1, MAX_FONT_SCALE);
  const words = (
    <>
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        style={[text.name, kind === 'tablet' && styles.bigName]}
      >
        {name}
      </Text>
      <FitText least={1 / scale} scaleCap={MAX_FONT_SCALE} style={styles.place}>
        {placeLine(place.surah, place.ayah, i18n, page)}
      </FitText>
    </>
  );
  const press = (item: BarItem) => {
    setMenu(false);
    item.onPress();
  };

  return (
    <>
      <View
        testID="reader.bar"
        {...inertProps(!shown)}
        style={[
          styles.bar,
          side,
          { height: top + READER_BAR, paddingTop: top + 4, gap: size.gap },
          fadeStyle(shown, reducedMotion ? 0 : BARS_FADE_MS),
        ]}
      >
        <View style={styles.ground} />
        {mode === 'verse' && (
          <Gradient spec={FADE} pointerEvents="none" style={[styles.fade, { top: top + READER_BAR }]} />
        )}
        <Action
          icon={inPane ? 'expand' : 'chevronLeft'}
          label={t(inPane ? 'reader.tablet.whole' : 'reader.back')}
          width={size.button}
          onPress={onLeave}
          testID={inPane ? 'reader.whole' : 'reader.back'}
        />
        <Pressable
          testID="reader.title"
          role="button"
          aria-label={`${name}. ${t('reader.goto.title')}`}
          onPress={onTitle}
          style={styles.title}
        >
          {words}
        </Pressable>
        <View role="radiogroup" style={styles.modes}>
          {MODES.map((each) => (
            <Pressable
              key={each.mode}
              testID={`reader.mode.${each.mode}`}
              role="radio"
              aria-checked={each.mode === mode}
              aria-label={t(each.label)}
              hitSlop={6}
              onPress={() => onMode(each.mode)}
              style={[styles.mode, { width: size.mode }, each.mode === mode && styles.chosen]}
            >
              <Icon name={each.icon} size={19} color={each.mode === mode ? color.aqua : color.cream3} />
            </Pressable>
          ))}
        </View>
        {items
          .filter(({ id }) => !away.includes(id))
          .map((item) => (
            <Action
              key={item.id}
              icon={item.icon}
              label={item.label}
              width={size.button}
              on={item.on}
              onPress={() => press(item)}
              testID={`reader.${item.id}`}
            />
          ))}
        {away.length > 0 && (
          <Action
            icon="moreVertical"
            label={t('reader.more')}
            width={size.button}
            onPress={() => setMenu(!menu)}
            expanded={menu}
            testID="reader.more"
          />
        )}
      </View>
      <View aria-hidden style={styles.measure}>
        <View onLayout={({ nativeEvent }) => setTitle(Math.ceil(nativeEvent.layout.width))}>{words}</View>
      </View>
      {menu && (
        <>
          <Pressable
            testID="reader.menu.scrim"
            tabIndex={-1}
            aria-hidden
            onPress={() => setMenu(false)}
            style={styles.scrim}
          />
          <View
            role="menu"
            testID="reader.menu"
            style={[styles.menu, { top: top + READER_BAR - 4, right: size.pad + right }]}
          >
            {items
              .filter(({ id }) => away.includes(id))
              .map((item, at) => (
                <Pressable
                  key={item.id}
                  role="menuitem"
                  onPress={() => press(item)}
                  style={[styles.item, at > 0 && styles.ruled]}
                >
                  <Icon name={item.icon} size={20} color={item.on ? color.gold : color.cream2} />
                  <Text style={text.chip}>{item.menuLabel}</Text>
                </Pressable>
              ))}
          </View>
        </>
      )}
    </>
  );
}

const MODES = [
  { mode: 'page', icon: 'book', label: 'reader.mode.page' },
  { mode: 'verse', icon: 'lines', label: 'reader.mode.verse' },
] as const;

type ActionProps = {
  icon: IconName;
  label: string;
  width: number;
  on?: boolean;
  expanded?: boolean;
  onPress: () => void;
  testID: string;
  style?: StyleProp<ViewStyle>;
};

const Action = ({ icon, label, width, on, expanded, onPress, testID }: ActionProps) => (
  <Pressable
    role="button"
    aria-label={label}
    {...toggleProps(on)}
    aria-expanded={expanded}
    testID={testID}
    hitSlop={{ top: 4, bottom: 4 }}
    onPress={onPress}
    style={({ pressed }) => [styles.action, { width }, pressed && { opacity: 0.6 }]}
  >
    <Icon name={icon} size={21} color={on ? color.gold : color.cream2} />
  </Pressable>
);

const FADE: GradientSpec = {
  linear: 'top',
  stops: [
    [0, ink.barSolid, 0],
    [0.5, ink.barSolid, 0.4],
    [1, ink.barSolid, 0.95],
  ],
};

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    paddingBottom: 6,
  },
  ground: { ...StyleSheet.absoluteFill, backgroundColor: ink.barSolid, pointerEvents: 'none' },
  fade: { position: 'absolute', left: 0, right: 0, height: READER_BAR_FADE },
  title: { flex: 1, minWidth: 0, justifyContent: 'center', minHeight: 44 },
  bigName: { fontSize: 21, lineHeight: 26 },
  place: {
    fontFamily: font.ui,
    fontSize: 11,
    lineHeight: 14,
    letterSpacing: 0.8,
    textTransform: 'uppercase',
    color: color.cream3,
  },
  modes: {
    flexDirection: 'row',
    padding: 3,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: ink.rule,
  },
  mode: { height: 32, alignItems: 'center', justifyContent: 'center', borderRadius: 16 },
  chosen: { backgroundColor: 'rgba(111, 224, 239, 0.14)' },
  action: { height: 44, alignItems: 'center', justifyContent: 'center' },
  measure: { position: 'absolute', left: -9999, width: 4000, flexDirection: 'row', opacity: 0 },
  // Over the visit banner and the player, which come later.
  scrim: { ...StyleSheet.absoluteFill, zIndex: 1 },
  menu: {
    ...panel,
    position: 'absolute',
    zIndex: 1,
    minWidth: 240,
    borderRadius: 20,
    paddingVertical: 4,
    backgroundColor: ink.barSolid,
  },
  item: { height: 48, flexDirection: 'row', alignItems: 'center', gap: 14, paddingHorizontal: 18 },
  ruled: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: ink.rule },
});
