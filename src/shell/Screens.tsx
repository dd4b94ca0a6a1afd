import { DarkTheme, Stack, ThemeProvider } from 'expo-router';
import { Fragment, type PropsWithChildren } from 'react';
import { StyleSheet } from 'react-native';
import type { StackRoute } from '@/core/shell/stack';
import type { I18n } from '@/core/text/i18n';
import { useFontScale } from '@/src/platform/font-scale';
import { useStackMiniRoom } from '@/src/player/mini-room';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { GUTTER, PAGE_WIDTH } from '@/src/ui/page';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { ROUTES } from './areas';
import { ScreenFrame } from './ScreenFrame';

/** What the phone shows behind a screen that moves or turns. */
const NIGHT = { ...DarkTheme, colors: { ...DarkTheme.colors, background: color.night } };

/** The stack of all screens. */
export function Screens() {
  const i18n = useI18n();
  const room = useStackMiniRoom();
  const { width } = useLayout();
  // Centres the title if the content is a centred column.
  const headerTitleAlign = width > PAGE_WIDTH + 2 * GUTTER ? 'center' : 'left';
  return (
    <ThemeProvider value={NIGHT}>
      <FreshOnTextScale>
        <Stack
          screenLayout={({ children, options, route }) => (
            <ScreenFrame title={route.name === '(tabs)' ? null : (options.title ?? '')}>
              {children}
              {options.headerShown && (
                <Gradient spec={BAR_EDGE} pointerEvents="none" style={styles.barEdge} />
              )}
            </ScreenFrame>
          )}
          screenOptions={({ route }) => ({ ...stackScreenOptions(route.name, room), headerTitleAlign })}
        >
          {ROUTES.map((entry) => (
            <Stack.Screen key={entry.route} name={entry.route} options={optionsOf(entry, i18n)} />
          ))}
        </Stack>
      </FreshOnTextScale>
    </ThemeProvider>
  );
}

/** Fades content out under the title bar instead of cutting it off. */
const BAR_EDGE: GradientSpec = {
  linear: 'bottom',
  stops: [
    [0, color.night, 1],
    [1, color.night, 0],
  ],
};

/** What all screens have in common; `room` keeps their end clear of the mini player. */
export const stackScreenOptions = (route: string, room: (route: string) => number) =>
  ({
    headerStyle: { backgroundColor: color.night },
    headerTintColor: color.cream,
    headerTitleStyle: text.bar,
    headerShadowVisible: false,
    headerBackButtonDisplayMode: 'minimal',
    fullScreenGestureEnabled: false,
    contentStyle: { backgroundColor: color.night, paddingBottom: room(route) },
  }) as const;

const optionsOf =
  ({ title, titleOf, headerless, over, noBackSwipe }: StackRoute, i18n: I18n) =>
  ({ route: { params } }: { route: { params?: object } }) => ({
    headerShown: !headerless,
    title: title ? i18n.t(title) : (titleOf?.({ ...params }) ?? ''),
    ...(over && { presentation: over }),
    ...(over === 'transparentModal' && {
      animation: 'none' as const,
      contentStyle: { backgroundColor: 'transparent' },
    }),
    ...(noBackSwipe && { gestureEnabled: false }),
  });

/** Remounts the screens when the phone's text size changes, since what they measured no longer holds. */
function FreshOnTextScale({ children }: PropsWithChildren) {
  return <Fragment key={useFontScale()}>{children}</Fragment>;
}

const styles = StyleSheet.create({
  barEdge: { position: 'absolute', top: 0, left: 0, right: 0, height: 14 },
});
