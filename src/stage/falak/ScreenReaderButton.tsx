import { Pressable, StyleSheet } from 'react-native';

/** The box of a button around a point. */
export const squareAround = (x: number, y: number, side: number) => ({
  left: x - side / 2,
  top: y - side / 2,
  width: side,
  height: side,
});

type Props = {
  testID: string;
  label: string;
  hint?: string;
  onPress: () => void;
  box: { left: number; top: number; width: number | '100%'; height: number };
};

/** Makes a place of the picture a button for screen readers. Fingers reach the dial through it. */
export const ScreenReaderButton = ({ testID, label, hint, onPress, box }: Props) => (
  <Pressable
    testID={testID}
    role="button"
    aria-label={label}
    accessibilityHint={hint}
    pointerEvents="none"
    onPress={onPress}
    style={[styles.spot, box]}
  />
);

const styles = StyleSheet.create({ spot: { position: 'absolute' } });
