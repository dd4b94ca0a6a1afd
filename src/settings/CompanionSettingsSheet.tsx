import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { withFastCount } from '@/core/companion/fast-count';
import type { QuestionChoice } from '@/core/companion/lines';
import { companionSettingsView } from '@/core/companion/settings-view';
import type { Settings } from '@/core/document/document';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { Panel } from '@/src/ui/Panel';
import { FailedLine, HelpText, SectionTitle } from '@/src/ui/rows';
import { Sheet } from '@/src/ui/Sheet';
import { ChoiceRow } from './ChoiceRow';

/** Lets the user choose how much the companion says, and whether to count fasts. */
export function CompanionSettingsSheet({ open, onClose }: { open: boolean; onClose: () => void }) {
  const i18n = useI18n();
  const [refused, setRefused] = useState(false);
  const { title, lead, level, fasts, note } = useView(companionSettingsView);
  const save = (change: (settings: Settings) => Settings) =>
    setRefused(!settings.update(change, { quiet: true }));
  return (
    <Sheet open={open} onClose={onClose} title={title} subtitle={lead}>
      <View testID="settings.companion" style={styles.body}>
        <Choices
          label={title}
          testID="settings.companion.level"
          choices={level}
          onChoose={(value) =>
            save((settings) => ({ ...settings, companion: { level: value, asked: true } }))
          }
        />
        <View style={styles.heading}>
          <SectionTitle>{fasts.heading}</SectionTitle>
        </View>
        <Choices
          label={fasts.heading}
          testID="settings.companion.fasts"
          choices={fasts.choices}
          onChoose={(value) => save((settings) => withFastCount(settings, value, new Date()))}
        />
        {refused && <FailedLine text={i18n.t('settings.saveFailed.phone')} />}
        <View style={styles.note}>
          <HelpText>{note}</HelpText>
        </View>
      </View>
    </Sheet>
  );
}

type ChoicesProps<Value> = {
  label: string;
  choices: readonly QuestionChoice<Value>[];
  onChoose: (value: Value) => void;
  testID: string;
};

const Choices = <Value extends string | boolean>({
  label,
  choices,
  onChoose,
  testID,
}: ChoicesProps<Value>) => (
  <View role="radiogroup" aria-label={label}>
    <Panel>
      {choices.map(({ value, ...choice }) => (
        <ChoiceRow
          key={String(value)}
          {...choice}
          onPress={() => onChoose(value)}
          testID={`${testID}.${value}`}
        />
      ))}
    </Panel>
  </View>
);

const styles = StyleSheet.create({
  body: { paddingTop: 16 },
  heading: { marginTop: 24 },
  note: { marginTop: 16 },
});
