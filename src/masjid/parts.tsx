import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { Button } from '@/src/ui/controls/Button';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** The style of a small note right on the background picture, which can be bright. */
export const onPicture = [text.fine, { color: color.cream2 }];

/** The heading of a part of a masjid screen, with `hint` at the end of its line. */
export const Heading = ({ children, hint, gold }: { children: string; hint?: string; gold?: boolean }) => (
  <View
    accessible
    role="heading"
    aria-label={hint ? `${children}, ${hint}` : children}
    aria-level={2}
    style={styles.heading}
  >
    <Text style={[text.label, styles.headingText, gold && { color: color.gold }]}>{children}</Text>
    {hint && <Text style={onPicture}>{hint}</Text>}
  </View>
);

type PartProps = { title?: string; hint?: string; onPlace?: (y: number) => void; children: ReactNode };

/** A part of a form under its heading. */
export const FormPart = ({ title, hint, onPlace, children }: PartProps) => (
  <View onLayout={({ nativeEvent }) => onPlace?.(nativeEvent.layout.y)} style={styles.part}>
    {title && <Heading hint={hint}>{title}</Heading>}
    {children}
  </View>
);

type Pill = { label: string; on: boolean; onPress: () => void };
type RowProps = { name: string; line: string; distance: string; pill?: Pill | null; onPress: () => void };

export const SlimRow = ({ name, line, distance, pill, onPress }: RowProps) => (
  <View style={styles.row}>
    <Pressable
      role="button"
      aria-label={[name, line, distance].filter(Boolean).join('. ')}
      onPress={onPress}
      style={({ pressed }) => [styles.main, pressed && { opacity: 0.7 }]}
    >
      <View style={styles.words}>
        <Text style={text.smallName}>{name}</Text>
        <Text style={text.help}>{line}</Text>
        {distance && pill && <Text style={text.help}>{distance}</Text>}
      </View>
      {distance && !pill && <Text style={[text.detail, styles.distance]}>{distance}</Text>}
    </Pressable>
    {pill && (
      <SmallButton
        label={pill.label}
        accessibilityLabel={`${pill.label}: ${name}`}
        on={pill.on}
        kind="quiet"
        onPress={pill.onPress}
        style={pill.on && styles.pillOn}
      />
    )}
  </View>
);

type EditRowProps = {
  name: string;
  value?: string | null;
  /** Shown if there is no value. */
  missing?: string;
  /** The value for screen readers, if it is written differently. */
  spoken?: string;
  warning?: string;
  onPress: () => void;
};

/** A time that can be changed. */
export const EditRow = ({ name, value, missing = '', spoken, warning, onPress }: EditRowProps) => (
  <Pressable
    role="button"
    aria-label={[[name, spoken ?? value ?? missing].filter(Boolean).join(': '), warning]
      .filter(Boolean)
      .join('. ')}
    onPress={onPress}
    style={({ pressed }) => [styles.edit, pressed && { backgroundColor: color.glassHighlight }]}
  >
    <View style={styles.editLine}>
      {name !== '' && <Text style={[text.smallName, styles.editName]}>{name}</Text>}
      {value ? (
        <Text style={[text.figure, styles.editValue]}>{value}</Text>
      ) : (
        <Text style={text.chip}>
          <Text style={{ color: color.aqua }}>{`+ ${missing}`}</Text>
        </Text>
      )}
    </View>
    {warning !== '' && warning !== undefined && (
      <Text style={[text.help, { color: color.gold }]}>{warning}</Text>
    )}
  </Pressable>
);

/** The buttons of a sheet that sets a value. */
export function SheetButtons(props: { wrong: boolean; onClear: () => void; onDone: () => void }) {
  const { wrong, onClear, onDone } = props;
  const { t } = useI18n();
  return (
    <View style={styles.buttons}>
      <Button outlined label={t('masjidAdd.sheet.clear')} onPress={onClear} style={styles.lesser} />
      <Button label={t('masjidAdd.sheet.done')} disabled={wrong} onPress={onDone} style={styles.greater} />
    </View>
  );
}

export const Note = ({ children, bad }: { children: string; bad?: boolean }) => (
  <LiveText style={[text.detail, bad && { color: color.error }]}>{children}</LiveText>
);

const styles = StyleSheet.create({
  part: { gap: 12 },
  heading: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', gap: 12 },
  headingText: { flexShrink: 1, color: color.goldLine },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 18 },
  main: { flex: 1, minHeight: 60, flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 11 },
  words: { flex: 1, gap: 2 },
  distance: { textAlign: 'right' },
  edit: { minHeight: 54, justifyContent: 'center', gap: 4, paddingVertical: 12, paddingHorizontal: 18 },
  editLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 14 },
  editName: { flexGrow: 1 },
  editValue: { flexShrink: 1, textAlign: 'right' },
  buttons: { flexDirection: 'row', gap: 12 },
  lesser: { flex: 1 },
  greater: { flex: 1.6 },
  pillOn: { borderColor: color.gold, backgroundColor: 'rgba(245, 194, 124, 0.14)' },
});
