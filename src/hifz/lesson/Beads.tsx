import { StyleSheet, View } from 'react-native';
import { color } from '@/src/ui/theme';

const MANY_BEADS = 10;

/** A row of beads, of which `done` are filled. */
export const Beads = ({ done, of }: { done: number; of: number }) => {
  const many = of > MANY_BEADS;
  const [size, gap] = many ? [12, 6] : [18, 9];
  return (
    <View aria-hidden style={[styles.beads, { gap, maxWidth: MANY_BEADS * (size + gap) }]}>
      {Array.from({ length: of }, (_, at) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: a bead is its place
          key={at}
          style={[
            { width: size, height: size, borderRadius: size / 2 },
            styles.bead,
            at < done && styles.told,
          ]}
        />
      ))}
    </View>
  );
};

const styles = StyleSheet.create({
  beads: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center' },
  bead: { borderWidth: 1.5, borderColor: color.goldLine },
  told: { backgroundColor: color.gold, borderColor: color.gold },
});
