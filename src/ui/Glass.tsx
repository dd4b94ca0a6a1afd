import { StyleSheet, View, type ViewProps } from 'react-native';
import { panel, radius } from './theme';

/** The translucent panel behind cards. With `strip` its corners are smaller. */
export const Glass = ({ strip = false, style, ...view }: ViewProps & { strip?: boolean }) => (
  <View style={[styles.glass, strip && styles.strip, style]} {...view} />
);

const styles = StyleSheet.create({
  glass: { ...panel, boxShadow: '0 16px 24px rgba(0, 0, 0, 0.35)' },
  strip: { borderRadius: radius.strip },
});
