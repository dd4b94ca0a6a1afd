import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { Icon, type IconName } from './icons/Icon';
import { Tap } from './Tap';
import { text } from './text-styles';
import { color, tabular } from './theme';

type Props = {
  /** The content of the round badge: an icon or a few letters. */
  mark: { icon: IconName } | string;
  title: string;
  detail?: string;
  /** A source, in the last line. */
  reference?: string;
  /** The text at the row's end: what a tap does, or the current state. */
  end?: string;
  /** Replaces the texts for screen readers. */
  accessibilityLabel?: string;
  onPress: () => void;
  /** Separate buttons at the row's end. */
  beside?: ReactNode;
};

/** A list row with a round badge. */
export function ListRow({ mark, title, detail, reference, end, accessibilityLabel, onPress, beside }: Props) {
  return (
    <View style={styles.row}>
      <Tap
        aria-label={accessibilityLabel ?? [title, detail, end].filter(Boolean).join(', ')}
        onPress={onPress}
        style={styles.main}
        pressedStyle={{ opacity: 0.7 }}
      >
        <View style={styles.badge}>
          {typeof mark === 'string' ? (
            <Text maxFontSizeMultiplier={1.2} style={[text.figure, { color: color.gold }]}>
              {mark}
            </Text>
          ) : (
            <Icon name={mark.icon} size={20} color={color.gold} />
          )}
        </View>
        <View style={styles.words}>
          <Text style={text.smallName}>{title}</Text>
          {detail && <Text style={[text.help, tabular]}>{detail}</Text>}
          {reference && <Text style={[text.fine, tabular, { color: color.goldLine }]}>{reference}</Text>}
        </View>
        {end && <Text style={[text.label, { color: color.aqua }]}>{end}</Text>}
      </Tap>
      {beside}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    borderBottomWidth: 1,
    borderBottomColor: color.hairline,
  },
  main: {
    flex: 1,
    minWidth: 0,
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 10,
  },
  badge: {
    width: 42,
    height: 42,
    borderRadius: 21,
    borderWidth: 1,
    borderColor: color.goldLine,
    alignItems: 'center',
    justifyContent: 'center',
  },
  words: { flex: 1, minWidth: 0, gap: 1 },
});
