import { StyleSheet, View } from 'react-native';
import type { DownloadRowView } from '@/core/content/download-rows';
import { useFontScale } from '@/src/platform/font-scale';
import { TAILS, Text } from '@/src/platform/text';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { ProgressBar } from '@/src/ui/ProgressBar';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Props = {
  title: string;
  /** An icon, or the initials of a voice. */
  mark: { icon: IconName } | string;
  view: DownloadRowView;
  onTap: () => void;
  onRemove: () => void;
  testID: string;
};

/**
 * A large download. A tap anywhere on the row starts or stops it, and a button at the end removes it. Uses `Tap`, since
 * a double tap would stop what it has started, or remove without the second thought.
 */
export function DownloadRow({ title, mark, view, onTap, onRemove, testID }: Props) {
  const { detail, action, actionLabel, failed, progress, removeLabel } = view;
  const beside = useFontScale() < 1.3;
  const main = [styles.main, beside && styles.rest];
  const endWord = actionLabel && <Text style={[text.label, styles.end]}>{actionLabel}</Text>;
  const content = (
    <>
      <View style={styles.badge}>
        {typeof mark === 'string' ? (
          <Text maxFontSizeMultiplier={1.2} style={[text.name, TAILS, { color: color.gold }]}>
            {mark}
          </Text>
        ) : (
          <Icon name={mark.icon} size={22} color={color.gold} />
        )}
      </View>
      <View style={styles.words}>
        <Text numberOfLines={2} style={text.name}>
          {title}
        </Text>
        <Text style={[text.detail, failed && { color: color.error }]}>{detail}</Text>
        {progress !== null && (
          <View style={styles.bar}>
            <ProgressBar progress={progress} />
          </View>
        )}
        {endWord}
      </View>
    </>
  );
  const label = [title, detail, actionLabel].filter(Boolean).join(', ');
  return (
    <View style={beside && styles.row}>
      {action === 'none' ? (
        <View accessible role="group" aria-label={label} testID={testID} style={main}>
          {content}
        </View>
      ) : (
        <Tap aria-label={label} onPress={onTap} testID={testID} style={main} pressedStyle={{ opacity: 0.7 }}>
          {content}
        </Tap>
      )}
      {removeLabel && (
        <Tap
          aria-label={`${removeLabel}, ${title}`}
          onPress={onRemove}
          testID={`${testID}.remove`}
          style={[styles.remove, beside ? styles.beside : styles.below]}
          pressedStyle={{ opacity: 0.5 }}
        >
          <Text style={[text.label, styles.removeWord]}>{removeLabel}</Text>
        </Tap>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'stretch' },
  rest: { flex: 1 },
  main: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 72,
    paddingVertical: 14,
    paddingHorizontal: 18,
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
  words: { flex: 1, gap: 2 },
  bar: { marginTop: 8, marginBottom: 2 },
  end: { marginTop: 2, color: color.aqua },
  remove: { justifyContent: 'center', paddingHorizontal: 18 },
  beside: { maxWidth: 128 },
  below: { alignSelf: 'flex-end', minHeight: 44 },
  removeWord: { textAlign: 'right' },
});
