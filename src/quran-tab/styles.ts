import { StyleSheet } from 'react-native';
import { color, radius } from '@/src/ui/theme';

export const tabStyles = StyleSheet.create({
  card: {
    borderWidth: 1,
    borderRadius: radius.strip,
    borderColor: color.glassEdge,
    backgroundColor: 'rgba(11, 36, 51, 0.6)',
  },
  pressed: { opacity: 0.7 },
});
