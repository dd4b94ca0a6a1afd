import { useNavigation } from 'expo-router';
import { useCallback, useLayoutEffect, useMemo, useState } from 'react';
import { ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';
import type { Settings } from '@/core/document/document';
import { noteKey } from '@/core/document/reading';
import type { Anchor } from '@/core/reader/state';
import { SCROLLER_MIN_AYAHS } from '@/core/reader/verse-list';
import type { SurahView, VerseAyahView } from '@/core/reader/verse-view';
import type { I18n } from '@/core/text/i18n';
import { focusJump } from '@/src/platform/focus-jump';
import { KeepScrollPosition } from '@/src/platform/keep-scroll-position';
import { useOnChange } from '@/src/ui/use-on-change';
import { AyahRows, type Heard } from './AyahRows';
import type { Meaning, VerseHandlers } from './Block';
import { FastScroller } from './FastScroller';
import { SurahFoot, SurahHead } from './SurahEnds';
import { useFollowing } from './use-following';
import { useMeasuredList } from './use-measured-list';
import { useReadingPosition } from './use-reading-position';
import { useRows } from './use-rows';
import { useScrollReport } from './use-scroll-report';

type Props = {
  view: SurahView;
  settings: Settings;
  i18n: I18n;
  anchor: Anchor;
  cursor: number;
  heard: Heard;
  /** The list follows the recitation. */
  following: boolean;
  basmalaHeard: boolean;
  /** The texts that a tap on the Arabic shows if the translation is off. */
  peek: (ayah: number) => Meaning;
  meaningShown: boolean;
  reducedMotion: boolean;
  /** Covered by the bars above and below. */
  top: number;
  bottom: number;
  pad: number;
  /** Of the window. */
  width: number;
  /** `tap` returns whether to show or hide the ayah's meaning. */
  handlers: Omit<VerseHandlers, 'tap'> & { tap: (ayah: number, asksMeaning: boolean) => boolean };
  /** Called when a scroll by the user ends. `far`: they used the fast scroller. */
  onSettle: (ayah: number, far?: boolean) => void;
  /** Registers how to end a running scroll, which calls `onSettle`, and how to find the last ayah that is seen. */
  registerScroll: (endScroll: () => void, lastSeen: () => number) => () => void;
  onNext: () => void;
};

/**
 * A surah verse by verse. Starts at the opened ayah and grows in both directions, without moving the text on the
 * screen.
 */
export function VerseMode(props: Props) {
  const { view, settings, i18n, anchor, cursor, heard, following, top, bottom, pad, handlers } = props;
  const { surah, ayahs } = view;
  const count = ayahs.length;
  const { isFocused } = useNavigation();
  const rows = useRows(anchor, count, isFocused);
  const list = useMeasuredList(top, bottom, rows);
  const position = useReadingPosition(rows, list, {
    cursor,
    heard,
    following,
    text: settings,
    width: props.width,
  });
  const { scrollProps, endScroll, lastSeen } = useScrollReport(
    rows,
    list,
    position,
    following,
    props.onSettle,
  );
  const onLit = useFollowing(rows, list, { heard, following, reducedMotion: props.reducedMotion });
  const { from, to } = rows;
  useOnChange([anchor.n], () => {
    if (anchor.ayah > 1 && !following) focusJump(rows.elements.get(anchor.ayah));
  });
  const { registerScroll } = props;
  useLayoutEffect(() => registerScroll(endScroll, lastSeen), [registerScroll, endScroll, lastSeen]);
  /** The row of the ayah that is read, counted from 0. The surah's head is a row too. */
  const readRow = position.read - from + (from === 1 ? 1 : 0);

  const { meaningShown, peek } = props;
  const [peeked, setPeeked] = useState({ n: anchor.n, meaningShown, ayahs: NONE });
  if (peeked.n !== anchor.n || peeked.meaningShown !== meaningShown)
    setPeeked({ n: anchor.n, meaningShown, ayahs: NONE });
  const blockHandlers = useMemo<VerseHandlers>(
    () => ({
      ...handlers,
      tap: (ayah, asksMeaning) => {
        if (!handlers.tap(ayah, asksMeaning && !meaningShown)) return;
        setPeeked((now) => {
          const ayahs = new Set(now.ayahs);
          if (!ayahs.delete(ayah)) ayahs.add(ayah);
          return { ...now, ayahs };
        });
      },
    }),
    [handlers, meaningShown],
  );
  const meaningOf = useCallback(
    (verse: VerseAyahView) => (meaningShown ? verse : peeked.ayahs.has(verse.ayah) ? peek(verse.ayah) : null),
    [meaningShown, peeked, peek],
  );
  const saved = useMemo(
    () =>
      new Set(
        settings.quran.bookmarks.filter(({ page }) => !page).map((mark) => noteKey(mark.surah, mark.ayah)),
      ),
    [settings.quran.bookmarks],
  );

  return (
    <View
      ref={list.frameRef}
      testID="reader.verses"
      onStartShouldSetResponderCapture={() => {
        rows.pause();
        return false; // it only observes the touch
      }}
      style={styles.frame}
    >
      <ScrollView
        key={rows.epoch}
        ref={list.listRef}
        {...scrollProps}
        testID="reader.verses.list"
        scrollEventThrottle={1} // turning the phone restores the place of the last event, so none may be skipped
        showsVerticalScrollIndicator={false}
        style={{ scrollPaddingTop: top, scrollPaddingBottom: bottom } as ViewStyle} // for the keyboard's focus
        maintainVisibleContentPosition={{ minIndexForVisible: readRow }}
        contentContainerStyle={{ paddingTop: top, paddingBottom: bottom, paddingHorizontal: pad }}
      >
        <KeepScrollPosition row={readRow}>
          {from === 1 && <SurahHead key="header" view={view} heard={props.basmalaHeard} />}
          {rows.groups.map((group) => {
            const has = (ayah: number) => ayah >= group.from && ayah <= group.to;
            return (
              <AyahRows
                key={group.from}
                {...group}
                view={view}
                settings={settings}
                i18n={i18n}
                elements={rows.elements}
                meaningOf={meaningOf}
                handlers={blockHandlers}
                cursor={has(cursor) ? cursor : 0}
                heard={has(heard.ayah) ? heard : SILENT}
                saved={saved}
                onLit={following && has(heard.ayah) ? onLit : undefined}
              />
            );
          })}
          {to === count && <SurahFoot key="footer" view={view} i18n={i18n} onNext={props.onNext} />}
        </KeepScrollPosition>
      </ScrollView>
      {count > SCROLLER_MIN_AYAHS && (
        <FastScroller
          surah={surah}
          count={count}
          ayah={position.first}
          top={top + 12}
          bottom={bottom}
          onAyah={list.goTo}
          onEnd={(ayah) => props.onSettle(ayah, true)}
        />
      )}
    </View>
  );
}

const NONE: ReadonlySet<number> = new Set();
const SILENT: Heard = { ayah: 0, word: 0, spoken: false };

const styles = StyleSheet.create({
  frame: { flex: 1 },
});
