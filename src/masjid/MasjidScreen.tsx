import { useFocusEffect } from 'expo-router';
import { type ReactNode, type Ref, useCallback, useRef, useState } from 'react';
import { ScrollView, StyleSheet, type TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { Settings } from '@/core/document/document';
import { addedMasjidStatus } from '@/core/masjid/in-force';
import { Text } from '@/src/platform/text';
import { useBottomSpace } from '@/src/player/mini-room';
import { Scene } from '@/src/stage/Scene';
import { useBarScrim } from '@/src/state/bar-scrim';
import { takeMasjidFromTop } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { GUTTER, PAGE_WIDTH, WIDE_WIDTH } from '@/src/ui/page';
import { StatusShade, useScrolled, withShade } from '@/src/ui/StatusShade';
import { text } from '@/src/ui/text-styles';
import { UserTextSize } from '@/src/ui/UserTextSize';
import { useSecondTapGuard } from '@/src/ui/use-second-tap-guard';
import { openDirectory } from './directory';
import { LinkSheet } from './LinkSheet';
import { NearYou } from './NearYou';
import { heldPhoto } from './photo';
import { sendAdded } from './submissions';
import { useMeasureFrom } from './use-measure-from';
import { YourMasjids } from './YourMasjids';

/** The masjids that the user follows, and the directory to find one in. */
export function MasjidScreen() {
  const { wide, readingPad } = useLayout();
  const { top } = useSafeAreaInsets();
  const { origin, asking, askPhone } = useMeasureFrom();
  const [query, setQuery] = useState('');
  const [linking, setLinking] = useState(false);
  const field = useRef<TextInput>(null);
  const firstPane = useRef<ScrollView>(null);
  const secondPane = useRef<ScrollView>(null);
  const shade = useScrolled();
  const nearTop = useRef(0);
  const [searches, setSearches] = useState(0);
  const guard = useSecondTapGuard([searches], true);

  useFocusEffect(
    useCallback(() => {
      if (!takeMasjidFromTop()) return;
      setQuery('');
      for (const pane of [firstPane, secondPane]) pane.current?.scrollTo({ y: 0, animated: false });
    }, []),
  );
  useFocusEffect(openDirectory); // the tab stays mounted, and may have been without a network
  useSendAgain();

  /** Scrolls so that the results show above the keyboard. */
  const showNear = () => {
    if (wide) return;
    firstPane.current?.scrollTo({ y: nearTop.current - top - 12 });
    setSearches(searches + 1);
  };
  const yours = (
    <YourMasjids origin={origin} onSearch={() => field.current?.focus()} onLink={() => setLinking(true)} />
  );
  const near = (
    <NearYou
      {...{ origin, asking, query, field }}
      onUsePhone={askPhone}
      onQuery={setQuery}
      onSearch={showNear}
    />
  );
  const pad = readingPad(wide ? WIDE_WIDTH : PAGE_WIDTH, GUTTER);
  return (
    <View testID="masjid" {...guard} style={styles.screen}>
      <Scene dim />
      {wide ? (
        <View style={[styles.wide, { paddingTop: top + 8, paddingHorizontal: pad }]}>
          <Title />
          <View style={styles.panes}>
            <View style={styles.side}>
              <Pane list={firstPane} style={styles.pane}>
                {yours}
              </Pane>
            </View>
            <View style={styles.rest}>
              <Pane list={secondPane} style={styles.pane}>
                {near}
              </Pane>
            </View>
          </View>
        </View>
      ) : (
        <Pane
          testID="masjid.scroll"
          list={firstPane}
          onScroll={shade.onScroll}
          style={{ paddingTop: top + 8, paddingHorizontal: pad }}
        >
          <Title />
          {yours}
          <View
            onLayout={({ nativeEvent }) => {
              nearTop.current = nativeEvent.layout.y;
            }}
          >
            {near}
          </View>
        </Pane>
      )}
      {!wide && <StatusShade on={shade.on} />}
      <LinkSheet open={linking} onClose={() => setLinking(false)} />
    </View>
  );
}

type PaneProps = {
  testID?: string;
  list: Ref<ScrollView>;
  onScroll?: ReturnType<typeof useScrolled>['onScroll'];
  style?: object;
  children: ReactNode;
};

function Pane({ testID, list, onScroll = () => {}, style, children }: PaneProps) {
  const { bottom } = useSafeAreaInsets();
  const space = useBottomSpace();
  return (
    <ScrollView
      ref={list}
      testID={testID}
      {...withShade(useBarScrim(), onScroll)}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      contentContainerStyle={[styles.content, style, { paddingBottom: bottom + space }]}
    >
      {children}
    </ScrollView>
  );
}

function Title() {
  const { t } = useI18n();
  return (
    <UserTextSize>
      <Text role="heading" aria-level={1} style={[text.tab, styles.title]}>
        {t('tab.masjid')}
      </Text>
    </UserTextSize>
  );
}

/** Whether something of the added masjid hasn't reached the service yet. */
const hasUnsent = (now: Settings) => {
  const status = addedMasjidStatus(now);
  return status === 'unsent' || (status === 'review' && heldPhoto(now.masjid.added?.at ?? '') !== null);
};

/** Each visit tries again to send what could not be sent before. */
function useSendAgain() {
  const waiting = settings.use(hasUnsent);
  useFocusEffect(
    useCallback(() => {
      if (waiting) void sendAdded();
    }, [waiting]),
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  title: { marginTop: 8 },
  content: { gap: 26 },
  wide: { flex: 1, gap: 18 },
  panes: { flex: 1, flexDirection: 'row', marginHorizontal: -14 },
  side: { width: '36%', minWidth: 368, maxWidth: 448 },
  rest: { flex: 1 },
  /** The gap between the panes is part of them, to leave room for the shadows of their cards. */
  pane: { paddingHorizontal: 14 },
});
