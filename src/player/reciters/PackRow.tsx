import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ReciterRow } from '@/core/player/reciter-rows';
import { Text } from '@/src/platform/text';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { ProgressBar } from '@/src/ui/ProgressBar';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, font, radius, restOfLine } from '@/src/ui/theme';

type Props = Pick<ReciterRow, 'mark' | 'downloadLabel' | 'progress'> & {
  title: string;
  detail: string;
  end: string;
  /** What a tap does. The screen reader says this instead of `title` and `end`. */
  actionLabel?: string;
  badge?: string;
  on?: boolean;
  onPress?: () => void;
  onDownload?: () => void;
};

/** A reciter or translation. The download has a button of its own, because it doesn't choose the voice. */
export function PackRow({
  mark,
  title,
  badge = '',
  detail,
  end,
  actionLabel = '',
  downloadLabel,
  progress,
  on = false,
  onPress,
  onDownload = () => {},
}: Props) {
  const { t } = useI18n();
  const label = [actionLabel || title, badge, actionLabel ? '' : end, detail].filter(Boolean).join(', ');
  return (
    <View style={[styles.row, on && styles.chosen, !onPress && styles.held]}>
      <RowPressable label={label} on={on} onPress={onPress}>
        <View style={[styles.avatar, on && styles.ticked]}>
          {on ? (
            <Icon name="check" size={22} color={color.night} />
          ) : (
            <Text maxFontSizeMultiplier={1.2} style={styles.mark}>
              {mark}
            </Text>
          )}
        </View>
        <View style={styles.words}>
          <View style={styles.line}>
            <Text numberOfLines={2} style={[text.name, restOfLine]}>
              {title}
              {badge !== '' && <Text style={styles.badge}>{`  ${badge}`}</Text>}
            </Text>
            <Text aria-hidden style={[text.label, on && { color: color.aqua }]}>
              {end}
            </Text>
          </View>
          <Text style={text.help}>{detail}</Text>
          {progress !== null && (
            <View style={styles.bar}>
              <ProgressBar progress={progress} />
            </View>
          )}
        </View>
      </RowPressable>
      {downloadLabel !== '' && (
        <SmallButton
          kind="quiet"
          icon="download"
          label={downloadLabel}
          accessibilityLabel={`${t('player.reciter.download', { name: title })}, ${downloadLabel}`}
          onPress={onDownload}
          style={styles.get}
        />
      )}
    </View>
  );
}

type PressableProps = { label: string; on: boolean; onPress?: () => void; children: ReactNode };

const RowPressable = ({ label, on, onPress, children }: PressableProps) =>
  onPress ? (
    <Tap
      role="radio"
      aria-checked={on}
      aria-label={label}
      onPress={onPress}
      style={styles.press}
      pressedStyle={{ opacity: 0.8 }}
    >
      {children}
    </Tap>
  ) : (
    <View accessible aria-label={label} style={styles.press}>
      {children}
    </View>
  );

const styles = StyleSheet.create({
  row: {
    gap: 4,
    paddingVertical: 12,
    paddingHorizontal: 12,
    borderRadius: radius.strip,
  },
  chosen: { backgroundColor: 'rgba(111, 224, 239, 0.1)' },
  held: { opacity: 0.6 },
  press: { flex: 1, minWidth: 0, minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 14 },
  avatar: {
    width: 42,
    height: 42,
    borderRadius: 21,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: color.goldLine,
  },
  ticked: { borderColor: color.aqua, backgroundColor: color.aqua },
  mark: { fontFamily: font.numeral, fontSize: 17, lineHeight: 22, color: color.gold },
  words: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 12 },
  badge: { fontFamily: font.ui, fontSize: 12, color: color.gold },
  bar: { marginTop: 8 },
  /** Aligned with the text, past the avatar. */
  get: { alignSelf: 'flex-start', marginLeft: 56 },
});
