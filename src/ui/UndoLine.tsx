import { useEffect, useEffectEvent } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Text } from '@/src/platform/text';
import { useI18n } from './i18n';
import { LiveRegion } from './LiveRegion';
import { Tap } from './Tap';
import { text } from './text-styles';
import { color, radius } from './theme';

type Props = {
  text: string;
  onUndo: () => void;
  /** Called after the time is up or the user pressed undo: remove the line then. */
  onGone: () => void;
  ms: number;
  actionLabel?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** Says what was done, and offers to undo it for a few seconds. Give each offer its own `key`, and so its own time. */
export function UndoLine({ text: done, onUndo, onGone, ms, actionLabel, style, testID }: Props) {
  const i18n = useI18n();
  const label = actionLabel ?? i18n.t('undo.action');
  const gone = useEffectEvent(onGone);
  useEffect(() => {
    const timer = setTimeout(() => gone(), ms);
    return () => clearTimeout(timer);
  }, [ms]);

  const undo = () => {
    onUndo();
    onGone();
  };
  return (
    <LiveRegion style={[styles.row, style]} testID={testID}>
      <Text style={[text.body, styles.text]} numberOfLines={2}>
        {done}
      </Text>
      <Tap role="button" aria-label={label} hitSlop={8} onPress={undo} style={styles.button}>
        <Text style={[text.chip, styles.action]}>{label.toUpperCase()}</Text>
      </Tap>
    </LiveRegion>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingStart: 20,
    paddingEnd: 8,
    borderRadius: radius.strip,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassQuran,
  },
  text: { flex: 1, paddingVertical: 10, color: color.cream },
  button: { minHeight: 44, minWidth: 64, alignItems: 'center', justifyContent: 'center', borderRadius: 14 },
  action: { color: color.aqua, letterSpacing: 1 },
});
