import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isModalOpen } from './open-modals';

/** How much of a screen the keyboard covers: Android lays it over the app. A sheet makes room for it by itself. */
export function useKeyboardRoom(): number {
  const { bottom } = useSafeAreaInsets();
  const [height, setHeight] = useState(0); // above the system's bar
  useEffect(() => {
    const changes = [
      Keyboard.addListener('keyboardDidShow', ({ endCoordinates }) =>
        setHeight(isModalOpen() ? 0 : endCoordinates.height),
      ),
      Keyboard.addListener('keyboardDidHide', () => setHeight(0)),
    ];
    return () => {
      for (const change of changes) change.remove();
    };
  }, []);
  return height && height + bottom;
}
