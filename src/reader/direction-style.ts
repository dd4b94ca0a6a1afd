import type { TextStyle } from 'react-native';
import { font } from '@/src/ui/theme';

/** For a translation of this size. One written from right to left needs the Arabic face, whose letters are smaller. */
export const directionStyle = (dir: 'ltr' | 'rtl', size: number): TextStyle => ({
  writingDirection: dir,
  ...(dir === 'rtl' && {
    fontFamily: font.arabic,
    fontSize: size + 2,
    lineHeight: Math.round((size + 2) * 1.8),
    textAlign: 'right',
  }),
});
