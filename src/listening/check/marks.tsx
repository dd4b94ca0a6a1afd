import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { TasmiAyah } from '@/core/hifz/report';
import { color } from '@/src/ui/theme';

export const MARK_INK: Record<TasmiAyah['mark'], string> = {
  clean: color.goldLine,
  prompted: '#d9922a',
  corrected: color.error,
  unheard: 'rgba(246, 236, 216, 0.22)',
};

type Props = { marks: readonly TasmiAyah['mark'][]; label: string; at?: number; dim?: boolean };

/** With more ayahs than this, the beads are small. */
const FEW = 60;

/** Draws a bead for each ayah, and a ring for the current one. */
export const Marks = memo(({ marks, label, at = -1, dim }: Props) => (
  <View
    role="img"
    aria-label={label}
    style={[styles.row, marks.length > FEW && styles.dense, dim && styles.dim]}
  >
    {marks.map((mark, index) => {
      const tint = MARK_INK[mark];
      const now = index === at && mark === 'unheard';
      return (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: a bead is its place
          key={index}
          style={[
            styles.bead,
            marks.length > FEW && styles.small,
            now ? styles.now : { backgroundColor: tint },
          ]}
        />
      );
    })}
  </View>
));

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  dense: { gap: 4 },
  dim: { opacity: 0.5 },
  bead: { width: 9, height: 9, borderRadius: 5 },
  small: { width: 6, height: 6, borderRadius: 3 },
  now: { borderWidth: 1.5, borderColor: color.cream },
});
