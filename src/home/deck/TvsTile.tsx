import { Pressable, StyleSheet, View } from 'react-native';
import type { TvLine } from '@/core/tv/home-lines';
import { Text } from '@/src/platform/text';
import { Icon } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color, panel, radius } from '@/src/ui/theme';

type Props = { label: string; lines: readonly TvLine[]; none: string; onPress: () => void };

/** The paired TVs and what they show: the first in full, two more in a line each. */
export function TvsTile({ label, lines, none, onPress }: Props) {
  const [first, ...others] = lines;
  const said = lines.map(({ name, detail }) => `${name}, ${detail}`).join('. ');
  return (
    <Pressable
      role="button"
      aria-label={`${label}. ${said || none}`}
      onPress={onPress}
      style={({ pressed }) => [styles.tile, pressed && { opacity: 0.85 }]}
    >
      <Text style={text.label}>{label}</Text>
      {first ? (
        <>
          <View style={styles.first}>
            <View style={[styles.dot, first.on && styles.on]} />
            <Text numberOfLines={1} style={[text.smallName, styles.name]}>
              {first.name}
            </Text>
          </View>
          <Text numberOfLines={1} style={[text.detail, styles.detail]}>
            {first.detail}
          </Text>
          {others.slice(0, 2).map(({ name, detail }, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two TVs may have one name
            <Text key={at} numberOfLines={1} style={[text.fine, styles.other]}>
              {`${name} · ${detail}`}
            </Text>
          ))}
        </>
      ) : (
        <View style={styles.first}>
          <Icon name="tv" size={22} color={color.aqua} />
          <Text style={[text.smallName, styles.name]}>{none}</Text>
        </View>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  tile: { ...panel, marginTop: 28, borderRadius: radius.strip, paddingVertical: 16, paddingHorizontal: 18 },
  first: { marginTop: 8, flexDirection: 'row', alignItems: 'center', gap: 9 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: color.glassEdge },
  on: { backgroundColor: color.aqua },
  name: { flexShrink: 1 },
  detail: { marginStart: 17 },
  other: { marginTop: 5 },
});
