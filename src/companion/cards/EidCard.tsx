import { StyleSheet, View } from 'react-native';
import { eidGreeting } from '@/core/companion/counting';
import { chooseEidSessionIn, eidSheetView } from '@/core/companion/eid';
import { withEidSeen } from '@/core/companion/fasts';
import { EidPrayers } from '@/src/companion/EidPrayers';
import { Actions, Card } from '@/src/companion/parts';
import { useQuietSave } from '@/src/companion/use-quiet-save';
import { Text } from '@/src/platform/text';
import { person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** A greeting to those who counted their fasts, and the prayers of the coming Eid. */
export function useEidCard() {
  const records = person.use();
  const { greeting, prayers } = useView(
    (now, settings, i18n) => ({
      greeting: eidGreeting(now, settings, records, i18n),
      prayers: eidSheetView(now, settings, i18n),
    }),
    [records],
  );
  return greeting || prayers ? <EidCard greeting={greeting} prayers={prayers} /> : null;
}

type Props = {
  greeting: ReturnType<typeof eidGreeting>;
  prayers: ReturnType<typeof eidSheetView>;
};

function EidCard({ greeting, prayers }: Props) {
  const { t } = useI18n();
  const { refused, savePerson } = useQuietSave();
  return (
    <Card tone="gold" refused={refused} testID="companion.eid">
      {greeting && (
        <View>
          <Text role="heading" style={text.heading}>
            {greeting.title}
          </Text>
          <Text style={text.lead}>{greeting.body}</Text>
        </View>
      )}
      {prayers && (
        <View style={greeting ? styles.under : styles.alone}>
          <Text role="heading" style={greeting ? [text.cardTitle, { color: color.gold }] : text.title}>
            {prayers.title}
          </Text>
          <EidPrayers
            view={prayers}
            onChoose={(index) => settings.update((now) => chooseEidSessionIn(now, prayers.forToday, index))}
          />
        </View>
      )}
      {greeting && (
        <Actions
          actions={[
            {
              label: t('sheet.close'),
              onPress: () => savePerson((now) => withEidSeen(now, greeting.year)),
            },
          ]}
        />
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  alone: { gap: 8 },
  under: { gap: 8, paddingTop: 14, borderTopWidth: StyleSheet.hairlineWidth, borderColor: color.glassEdge },
});
