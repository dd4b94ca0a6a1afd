import { memo } from 'react';
import { Pressable, StyleSheet, type TextStyle, View } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import { TIMES_TEXT_SCALE } from '@/core/home/times-panel';
import { PromptCard } from '@/src/home/deck/PromptCard';
import { FitText } from '@/src/platform/fit-text';
import { inertProps } from '@/src/platform/inert';
import { selectedProps } from '@/src/platform/toggle-props';
import { useTextScale } from '@/src/ui/display';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName, PrayerIcon } from '@/src/ui/icons/Icon';
import { color, font, tabular } from '@/src/ui/theme';
import { column, FAINT_LINE, LIST_PAD, SOUND_ROOM, type TimesPanel } from './panel';
import { SlidingRow } from './SlidingRow';
import { TimesText } from './TimesText';

type Props = { panel: TimesPanel };

/** The masjid and the place that the times are for. */
export const MasjidBlock = memo(function MasjidBlock({
  panel: { view, compact, masjidLine, placeLine, handlers },
}: Props) {
  const i18n = useI18n();
  const { name, choose } = view.masjid;
  const open = i18n.t('home.masjid.open', { masjid: name });
  return (
    <View style={[styles.block, compact && styles.blockInList]}>
      {masjidLine !== '' && (
        <Pressable
          role="button"
          aria-label={masjidLine === name ? open : `${masjidLine}. ${open}`}
          hitSlop={4}
          onPress={handlers.onMasjid}
          style={({ pressed }) => [styles.masjid, pressed && { opacity: 0.7 }]}
        >
          <View style={styles.icon}>
            <PrayerIcon name="taraweeh" width={24} color={color.gold} />
          </View>
          <TimesText
            numberOfLines={2}
            size={18}
            style={styles.masjidName}
          >{`${masjidLine}\u00a0›`}</TimesText>
        </Pressable>
      )}
      <View style={styles.places}>
        <Pressable
          role="button"
          aria-label={placeLine}
          accessibilityHint={i18n.t('home.deck.locate')}
          hitSlop={5}
          onPress={handlers.onPlace}
          onLongPress={handlers.onLocate}
          style={({ pressed }) => [styles.place, pressed && { opacity: 0.7 }]}
        >
          <View style={styles.icon}>
            <Icon name="mapPin" size={16} color={color.aqua} />
          </View>
          <TimesText numberOfLines={3} style={styles.placeName}>
            {placeLine}
          </TimesText>
        </Pressable>
        {choose !== '' && (
          <Pressable
            role="button"
            aria-label={choose}
            hitSlop={5}
            onPress={handlers.onMasjid}
            style={({ pressed }) => [styles.place, pressed && { opacity: 0.7 }]}
          >
            <TimesText style={styles.choose}>{`${choose} ›`}</TimesText>
          </Pressable>
        )}
      </View>
    </View>
  );
});

/** The day's name between the buttons to its neighbours. */
export const DayBar = memo(function DayBar({
  panel,
  page,
  position,
}: Props & { page: number; position: SharedValue<number> }) {
  const i18n = useI18n();
  const { view, compact, handlers, showDay } = panel;
  return (
    <View style={[styles.bar, compact && styles.underlined]}>
      <Arrow
        icon="chevronLeft"
        testID="home.times.dayBefore"
        label={i18n.t('home.times.dayBefore')}
        disabled={page <= 0}
        onPress={() => showDay(page - 1)}
      />
      <SlidingRow position={position} style={styles.labels}>
        {view.days.map(({ offset, label, dates }) => (
          <DayLabel key={offset} label={label} dates={dates} isShown={offset === page} />
        ))}
      </SlidingRow>
      <Arrow
        icon="chevronRight"
        label={i18n.t('home.times.dayAfter')}
        disabled={page >= view.days.length - 1}
        onPress={() => showDay(page + 1)}
      />
      <Pressable
        role="button"
        aria-label={i18n.t('home.times.fold')}
        onPress={handlers.onFold}
        style={({ pressed }) => [styles.arrow, styles.fold, pressed && { opacity: 0.7 }]}
      >
        <Icon name="chevronDown" size={20} color={color.cream2} />
      </Pressable>
    </View>
  );
});

type LabelProps = { label: string; dates: string; isShown: boolean };

const DayLabel = memo(function DayLabel({ label, dates, isShown }: LabelProps) {
  const scaled = useTextScale();
  return (
    <View {...inertProps(!isShown)} style={styles.label}>
      <TimesText role="heading" numberOfLines={1} size={25} style={styles.day}>
        {label}
      </TimesText>
      <FitText
        least={0.6}
        scaleCap={TIMES_TEXT_SCALE}
        style={[styles.dates, { fontSize: scaled(15), lineHeight: scaled(19) }]}
      >
        {dates}
      </FitText>
    </View>
  );
});

type ArrowProps = { icon: IconName; label: string; disabled: boolean; onPress: () => void; testID?: string };

const Arrow = ({ icon, label, disabled, onPress, testID }: ArrowProps) => (
  <Pressable
    role="button"
    testID={testID}
    aria-label={label}
    aria-disabled={disabled}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [styles.arrow, pressed && { opacity: 0.7 }, disabled && { opacity: 0.3 }]}
  >
    <Icon name={icon} size={22} color={color.cream2} />
  </Pressable>
);

export const DayDots = memo(function Dots({ panel: { view, showDay }, page }: Props & { page: number }) {
  return (
    <View style={styles.dots}>
      {view.days.map(({ offset, label, dates }) => (
        <Pressable
          key={offset}
          role="button"
          aria-label={`${label}, ${dates}`}
          {...selectedProps(offset === page)}
          hitSlop={{ top: 10, bottom: 10 }}
          onPress={() => showDay(offset)}
          style={styles.dotTouch}
        >
          <View style={[styles.dot, offset === page && styles.dotHere]} />
        </Pressable>
      ))}
    </View>
  );
});

export const ColumnHeadings = memo(function Headings({ panel: { view, compact, columns } }: Props) {
  return (
    <View style={[styles.headings, !compact && styles.headingsFixed]}>
      {view.masjid.clock !== '' && (
        <TimesText size={12} style={[styles.heading, styles.iqamah, styles.clock]}>
          {view.masjid.clock.toUpperCase()}
        </TimesText>
      )}
      <View style={styles.columns}>
        <Heading width={columns.width}>{view.beginsHeading}</Heading>
        {view.iqamahHeading !== '' && (
          <Heading width={columns.width} style={styles.iqamah}>
            {view.iqamahHeading}
          </Heading>
        )}
        <View style={[column.sound, { height: 1 }]} />
      </View>
    </View>
  );
});

type HeadingProps = { width: number; style?: TextStyle; children: string };

/** Over a column of times, and no wider than it. */
function Heading({ width, style, children }: HeadingProps) {
  const scaled = useTextScale();
  return (
    <View style={[column.time, styles.over, { width }]}>
      <FitText
        scaleCap={1.2}
        style={[styles.heading, { fontSize: scaled(11), lineHeight: scaled(14) }, style]}
      >
        {children.toUpperCase()}
      </FitText>
    </View>
  );
}

export const NoIqamah = memo(function NoIqamah({ panel: { view, compact, handlers } }: Props) {
  return (
    view.noIqamah && (
      <View style={[styles.prompt, !compact && styles.promptFixed]}>
        <PromptCard title={view.noIqamah.title} detail={view.noIqamah.detail} onPress={handlers.onNoIqamah} />
      </View>
    )
  );
});

const styles = StyleSheet.create({
  block: { alignItems: 'center', paddingHorizontal: LIST_PAD, paddingBottom: 2 },
  // On one line where there is the room, so that more of the day is seen.
  blockInList: {
    paddingTop: 6,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    columnGap: 20,
  },
  masjid: { maxWidth: '100%', minHeight: 36, flexDirection: 'row', alignItems: 'center', gap: 8 },
  icon: { flexShrink: 0 },
  masjidName: { flexShrink: 1, fontFamily: font.textStrong, color: color.cream },
  places: {
    maxWidth: '100%',
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    columnGap: 16,
  },
  place: { minHeight: 34, maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 6 },
  placeName: { flexShrink: 1 },
  choose: { fontFamily: font.textStrong, color: color.aqua },
  bar: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 10, paddingVertical: 4 },
  underlined: { borderBottomWidth: StyleSheet.hairlineWidth, borderColor: FAINT_LINE },
  labels: { flex: 1 },
  label: { width: '100%', flexShrink: 0, alignItems: 'center' },
  day: { fontFamily: font.title, color: color.cream },
  dates: { ...tabular, fontFamily: font.text, textAlign: 'center', color: color.cream2 },
  arrow: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  fold: { borderWidth: 1, borderRadius: 22, borderColor: color.glassEdge },
  dots: { flexDirection: 'row', justifyContent: 'center' },
  dotTouch: { width: 44, height: 24, alignItems: 'center', justifyContent: 'center' },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: color.cream, opacity: 0.3 },
  dotHere: { width: 18, opacity: 0.9 },
  headings: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    alignItems: 'center',
    rowGap: 3,
    paddingVertical: 6,
  },
  columns: { flexDirection: 'row', alignItems: 'center' },
  // Ends with the column of the iqamahs where it has a line of its own.
  clock: { marginEnd: SOUND_ROOM, textAlign: 'right' },
  headingsFixed: {
    marginHorizontal: LIST_PAD,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: FAINT_LINE,
  },
  over: { alignItems: 'flex-end' },
  heading: {
    fontFamily: font.caps,
    letterSpacing: 1,
    color: color.cream3,
  },
  iqamah: { color: color.goldLine },
  prompt: { paddingVertical: 8 },
  promptFixed: { paddingHorizontal: LIST_PAD },
});
