import { type PropsWithChildren, type ReactNode, useId } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { SwitchTrack } from '@/src/ui/controls/Switch';
import { SettingsIcon, type SettingsIconName } from '@/src/ui/icons/Icon';
import { Chevron } from './Chevron';
import { IslandClear } from './IslandClear';
import { LiveText } from './LiveRegion';
import { Panel } from './Panel';
import { text } from './text-styles';
import { color, restOfLine, tabular } from './theme';

// The components of all settings screens.

/** A panel of rows with a title. */
export const RowGroup = ({
  title,
  testID,
  children,
}: PropsWithChildren<{ title?: string; testID?: string }>) => (
  <View testID={testID} style={styles.group}>
    {title && <SectionTitle>{title}</SectionTitle>}
    <IslandClear>
      <Panel>{children}</Panel>
    </IslandClear>
  </View>
);

export function SectionTitle({ children }: { children: string }) {
  return (
    <Text role="heading" aria-level={2} aria-label={children} style={[text.label, styles.sectionTitle]}>
      {children}
    </Text>
  );
}

type RowWords = { title: string; sub?: string; value?: string };

const accessibilityLabelOf = ({ title, value, sub }: RowWords) =>
  [title, value, sub].filter(Boolean).join(', ');

type NavRowProps = RowWords & {
  onPress: () => void;
  icon?: SettingsIconName;
  destructive?: boolean;
  /** Acts at once, instead of opening another screen. */
  command?: boolean;
  testID?: string;
};

/** Opens another screen, such as the one that changes its value. */
export const NavRow = ({ icon, onPress, destructive, command, testID, ...words }: NavRowProps) => (
  <Pressable
    role="button"
    aria-label={accessibilityLabelOf(words)}
    onPress={onPress}
    testID={testID}
    style={({ pressed }) => [styles.row, pressed && styles.pressed]}
  >
    {icon && <SettingsIcon name={icon} color={color.aqua} />}
    <Lines {...words} tint={destructive ? color.error : undefined}>
      {words.value && (
        <>
          <Value tint={color.aqua}>{words.value}</Value>
          <Chevron />
        </>
      )}
    </Lines>
    {!words.value && !command && <Chevron />}
  </Pressable>
);

/** Shows a fact, without any action. */
export const InfoRow = ({ testID, ...words }: RowWords & { testID?: string }) => (
  <View accessible role="group" aria-label={accessibilityLabelOf(words)} testID={testID} style={styles.row}>
    <Lines {...words}>{words.value && <Value tint={color.cream2}>{words.value}</Value>}</Lines>
  </View>
);

type SwitchRowProps = Omit<RowWords, 'value'> & { on: boolean; onToggle: () => void; testID?: string };

/** A tap anywhere on the row toggles the switch. */
export function SwitchRow({ title, sub, on, onToggle, testID }: SwitchRowProps) {
  const hint = useId();
  return (
    <Pressable
      role="switch"
      aria-label={title}
      aria-checked={on}
      accessibilityHint={sub}
      {...{ 'aria-describedby': sub && hint }}
      onPress={onToggle}
      testID={testID}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Lines title={title} sub={sub} subId={hint} control>
        <SwitchTrack on={on} />
      </Lines>
    </Pressable>
  );
}

/** A row with its own controls. */
export const ControlRow = ({
  testID,
  children,
  ...words
}: RowWords & { testID?: string; children: ReactNode }) => (
  <View testID={testID} style={styles.row}>
    <Lines {...words} control>
      {children}
    </Lines>
  </View>
);

export function HelpText({ id, tint, children }: { id?: string; tint?: string; children: string }) {
  return (
    <Text id={id} style={[text.help, tabular, tint ? { color: tint } : null]}>
      {children}
    </Text>
  );
}

export function FailedLine({ text: words }: { text: string }) {
  return (
    <LiveText alert style={[text.help, styles.failed]}>
      {words}
    </LiveText>
  );
}

/** The paragraph under a screen's title. `live`: screen readers read it when it appears. */
export function LeadText({ live, children }: { live?: boolean; children: string }) {
  const Words = live ? LiveText : Text;
  return <Words style={[text.lead, styles.lead]}>{children}</Words>;
}

type LinesProps = Omit<RowWords, 'value'> & {
  tint?: string;
  subId?: string;
  /** Shown at the end of the title's line, or below it if both don't fit. */
  children?: ReactNode;
  /** The children are a control: the title wraps to keep them on its line. */
  control?: boolean;
};

/** Room for a long word beside a control. */
const WORD_WIDTH = 96;

/** A title, and below it a text of full width. */
export function Lines({ title, sub, tint = color.cream, subId, control, children }: LinesProps) {
  const beside = { flexBasis: WORD_WIDTH * useFontScale() };
  return (
    <View style={styles.lines}>
      <View style={styles.line}>
        <Text style={[text.smallName, styles.title, control && beside, { color: tint }]}>{title}</Text>
        {children && <View style={styles.end}>{children}</View>}
      </View>
      {sub && <HelpText id={subId}>{sub}</HelpText>}
    </View>
  );
}

function Value({ tint, children }: { tint: string; children: string }) {
  return <Text style={[text.body, styles.value, { color: tint }]}>{children}</Text>;
}

const styles = StyleSheet.create({
  group: { marginTop: 24 },
  sectionTitle: { marginBottom: 12, color: color.goldLine },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 60,
    paddingVertical: 12,
    paddingHorizontal: 18,
  },
  pressed: { backgroundColor: color.glassHighlight },
  // In the middle: beside a choice's mark, a phone makes this higher than its lines.
  lines: { flex: 1, justifyContent: 'center', gap: 2 },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 14, rowGap: 2 },
  end: { flexDirection: 'row', alignItems: 'center', gap: 8, maxWidth: '100%', marginLeft: 'auto' },
  title: { ...tabular, ...restOfLine },
  value: { ...tabular, flexShrink: 1, textAlign: 'right' },
  failed: { paddingBottom: 14, paddingHorizontal: 18, color: color.error },
  lead: { marginTop: 12 },
});
