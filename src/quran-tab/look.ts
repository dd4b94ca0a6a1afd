import { StyleSheet } from 'react-native';
import { color, radius } from '@/src/ui/theme';

export const look = StyleSheet.create({
  card: {
    borderWidth: 1,
    borderRadius: radius.strip,
    borderColor: color.glassEdge,
    backgroundColor: 'rgba(11, 36, 51, 0.6)',
  },
  /** A surah's name, large and faint in a card's corner. */
  cornerName: {
    position: 'absolute',
    top: 0,
    right: 16,
    fontSize: 76,
    lineHeight: 110,
    color: color.cream,
    opacity: 0.16,
  },
  pressed: { opacity: 0.7 },
});
