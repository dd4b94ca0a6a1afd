import { memo, useRef } from 'react';
import { Pressable, StyleSheet, View, type ViewStyle } from 'react-native';
import type { GestureType } from 'react-native-gesture-handler';
import Animated, {
  type SharedValue,
  useAnimatedRef,
  useAnimatedScrollHandler,
} from 'react-native-reanimated';
import type { DayPage } from '@/core/home/day-pages';
import { fadingEdgeProps } from '@/src/platform/fading-edges';
import { inertProps } from '@/src/platform/inert';
import { PanAwareScroll } from '@/src/platform/pan-aware-scroll';
import { useI18n } from '@/src/ui/i18n';
import { StickyHeader } from '@/src/ui/StickyHeader';
import { color, font, restOfLine, tabular } from '@/src/ui/theme';
import { useLayoutOnChange, useOnChange } from '@/src/ui/use-on-change';
import { useScrollToRow } from '@/src/ui/use-scroll-to-row';
import { GOLD_EDGE, GOLD_FILL, LIST_PAD, PANEL, type TimesPanel } from './panel';
import { TimesFoot } from './TimesFoot';
import { ColumnHeadings, MasjidBlock, NoIqamah } from './TimesHead';
import { TimesRow } from './TimesRow';
import { TimesText } from './TimesText';

type Props = {
  day: DayPage;
  /** The other days keep their scroll position. */
  isShown: boolean;
  pan: GestureType;
  offsets: SharedValue<readonly number[]>;
  panel: TimesPanel;
  /** Called if the last row isn't in sight: the header and the foot then scroll with the rows. */
  onTight: () => void;
};

/** Makes each day as wide as the panel. */
export const dayStyle: ViewStyle = { width: '100%', flexShrink: 0 };

/** One day of the opened panel. */
export const DayList = memo(function DayList({ day, isShown, pan, offsets, panel, onTight }: Props) {
  const { view, compact, handlers, showDay } = panel;
  const { offset } = day;
  const onScroll = useAnimatedScrollHandler(({ contentOffset }) => {
    const scrolled = [...offsets.value];
    scrolled[offset] = contentOffset.y;
    offsets.value = scrolled;
  });
  const currentRow =
    day.rows.find(({ state }) => state === 'on') ?? day.rows.find(({ state }) => state === 'next');
  const current = `${currentRow?.id} ${currentRow?.state}`;
  const openedAt = useRef(current); // a prayer that begins later must not move the list under the finger
  const list = useAnimatedRef<Animated.ScrollView>();
  const inSight = useScrollToRow(list);
  const listHeight = useRef(0); // also 0 while another tab is shown
  const rowsHeight = useRef(0);
  const checkRoom = () => {
    if (isShown && listHeight.current > 0 && rowsHeight.current > listHeight.current) onTight();
  };
  useOnChange([isShown], checkRoom); // a day of Ramadan has more rows than the one before it
  // What was measured in the other layout says nothing about this one.
  useLayoutOnChange([compact], () => {
    listHeight.current = 0;
    rowsHeight.current = 0;
  });
  // Undoes the scrolling for a first layout in which the list had little room.
  useOnChange([compact], () => list.current?.scrollTo({ y: 0, animated: false }));
  return (
    <View {...inertProps(!isShown)} style={dayStyle}>
      <PanAwareScroll pans={[pan]} dragsPastEnd="top">
        <Animated.ScrollView
          ref={list}
          testID={isShown ? 'home.times.list' : undefined}
          onLayout={(event) => {
            inSight.onList(event);
            listHeight.current = event.nativeEvent.layout.height;
            checkRoom();
          }}
          onScroll={onScroll}
          scrollEventThrottle={16}
          scrollEnabled={isShown}
          bounces={false}
          overScrollMode="never"
          showsVerticalScrollIndicator={false}
          {...fadingEdgeProps('top')}
          contentContainerStyle={styles.content}
          stickyHeaderIndices={compact ? HEADINGS : undefined}
        >
          {compact && (
            <View>
              <View style={styles.wide}>
                <MasjidBlock panel={panel} />
              </View>
              <NoIqamah panel={panel} />
            </View>
          )}
          {compact && (
            <StickyHeader ground={PANEL} style={styles.stuck}>
              <ColumnHeadings panel={panel} />
            </StickyHeader>
          )}
          {offset === 0 && view.notice && (
            <Notice text={view.notice.text} onPress={() => view.notice && showDay(view.notice.page)} />
          )}
          {day.error !== '' && (
            <TimesText size={17} style={styles.error}>
              {day.error}
            </TimesText>
          )}
          {day.rows.map((row) => (
            <View
              key={row.id}
              onLayout={({ nativeEvent: { layout } }) => {
                const below = layout.y + layout.height;
                if (row === currentRow && current === openedAt.current) inSight.onRow(below);
                if (row !== day.rows.at(-1)) return;
                rowsHeight.current = below;
                checkRoom();
              }}
            >
              <TimesRow
                row={row}
                iqamahs={view.iqamahHeading !== ''}
                columns={panel.columns}
                onSound={handlers.onSound}
                onQiyam={handlers.onQiyam}
              />
            </View>
          ))}
          {day.fast && (
            <FastBand {...day.fast} onAction={panel.hasFastAction ? handlers.onFastAction : undefined} />
          )}
          {compact && (
            <View style={styles.wide}>
              <TimesFoot panel={panel} testID={isShown ? 'home.times.method' : undefined} />
            </View>
          )}
        </Animated.ScrollView>
      </PanAwareScroll>
    </View>
  );
});

/** Where the column headings are in a low list. They stick to its top, so that each column keeps its name. */
const HEADINGS = [1];

function Notice({ text, onPress }: { text: string; onPress: () => void }) {
  const i18n = useI18n();
  return (
    <Pressable
      role="button"
      aria-label={text}
      accessibilityHint={i18n.t('home.times.notice.hint')}
      onPress={onPress}
      style={({ pressed }) => [styles.framed, pressed && { opacity: 0.8 }]}
    >
      <TimesText style={[styles.strong, tabular, styles.grows]}>{text}</TimesText>
      <TimesText size={20} style={styles.strong}>
        ›
      </TimesText>
    </Pressable>
  );
}

type Fast = { title: string; detail: string; action: string; onAction?: () => void };

function FastBand({ title, detail, action, onAction }: Fast) {
  const words = (
    <View style={restOfLine}>
      <TimesText size={17} style={styles.strong}>
        {title}
      </TimesText>
      <TimesText size={15}>{detail}</TimesText>
    </View>
  );
  if (!action || !onAction)
    return (
      <View accessible role="group" aria-label={`${title}. ${detail}`} style={styles.framed}>
        {words}
      </View>
    );
  return (
    <View style={[styles.framed, { flexWrap: 'wrap' }]}>
      {words}
      <Pressable
        role="button"
        aria-label={action}
        onPress={onAction}
        style={({ pressed }) => [styles.pill, pressed && { opacity: 0.7 }]}
      >
        <TimesText style={styles.action}>{action}</TimesText>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: LIST_PAD, paddingBottom: 10 },
  /** Clears the fade at the list's top, and covers the rows' frames, which stand out at both sides. */
  stuck: { paddingTop: 6, marginHorizontal: -LIST_PAD, paddingHorizontal: LIST_PAD },
  wide: { marginHorizontal: -LIST_PAD },
  error: { paddingVertical: 24, textAlign: 'center' },
  framed: {
    minHeight: 44,
    marginVertical: 10,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 9,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderRadius: 14,
    borderColor: GOLD_EDGE,
    backgroundColor: GOLD_FILL,
  },
  grows: { flex: 1 },
  strong: { fontFamily: font.textStrong, color: color.gold },
  pill: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 13,
    borderWidth: 1,
    borderRadius: 22,
    borderColor: color.aqua,
  },
  action: { fontFamily: font.textStrong, color: color.aqua },
});
