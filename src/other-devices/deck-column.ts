import { StyleSheet } from 'react-native';
import { WIDE_WIDTH } from '@/src/ui/page';

/** Two columns, centred on a wide screen. */
export const { deck } = StyleSheet.create({
  deck: { width: '100%', maxWidth: WIDE_WIDTH, alignSelf: 'center' },
});
