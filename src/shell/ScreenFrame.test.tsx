// @vitest-environment jsdom
import { act, render, screen } from '@testing-library/react';
import { Keyboard, type KeyboardEvent, Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import { ScreenFrame } from './ScreenFrame';

vi.mock('expo-router', () => ({ useIsFocused: () => true }));
vi.mock('@/src/platform/keyboard-room', () => vi.importActual('../platform/keyboard-room.ts'));
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ bottom: 24 }) }));

test('a screen ends above the keyboard, which Android lays over the app', () => {
  const told = new Map<string, ((event: KeyboardEvent) => void)[]>();
  vi.spyOn(Keyboard, 'addListener').mockImplementation((event, notify) => {
    told.set(event, [...(told.get(event) ?? []), notify]);
    return { remove: () => undefined } as ReturnType<typeof Keyboard.addListener>;
  });
  const tell = (event: string, height: number) =>
    act(() => {
      for (const notify of told.get(event) ?? []) notify({ endCoordinates: { height } } as KeyboardEvent);
    });
  render(
    <ScreenFrame title={null}>
      <ScreenFrame title="Masjid">
        <Text>Its name</Text>
      </ScreenFrame>
    </ScreenFrame>,
  );
  /** Of the screen, and of the tabs around it. */
  const room = () => {
    const inner = screen.getByText('Its name').parentElement;
    return [inner, inner?.parentElement].map((frame) => frame?.style.paddingBottom);
  };
  tell('keyboardDidShow', 300);
  expect(room()).toEqual(['324px', '0px']);
  tell('keyboardDidHide', 0);
  expect(room()).toEqual(['0px', '0px']);
});
