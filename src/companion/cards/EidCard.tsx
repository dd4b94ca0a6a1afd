import { StyleSheet, View } from 'react-native';
import { type EidCardView, eidCardView } from '@/core/companion/counting';
import { withEidSeen } from '@/core/companion/eid-greeting';
import { Actions, Card } from '@/src/companion/parts';
import { useSilentSave } from '@/src/companion/use-silent-save';
import { useEidSheetPrayers } from '@/src/masjid/EidPrayers';
import { Text } from '@/src/platform/text';
import { person } from '@/src/state/records';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** A greeting for users who counted their fasts, and the prayers of the coming Eid. */
export function useEidCard() {
  const records = person.use();
  const greeting = useView((now, settings, i18n) => eidCardView(now, settings, records, i18n), [records]);
  const prayers = useEidSheetPrayers();
  return greeting || prayers ? <EidCard greeting={greeting} prayers={prayers} /> : null;
}

type Props = { greeting: EidCardView | null; prayers: ReturnType<typeof useEidSheetPrayers> };

function EidCard({ greeting, prayers }: Props) {
  const { t } = useI18n();
  const { refused, savePerson } = useSilentSave();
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
        <View style={[styles.prayers, greeting && styles.under]}>
          <Text role="heading" style={greeting ? [text.cardTitle, { color: color.gold }] : text.title}>
            {prayers.title}
          </Text>
          {prayers.body}
        </View>
      )}
      {greeting && (
        <Actions
          actions={[
            { label: t('sheet.close'), onPress: () => savePerson((now) => withEidSeen(now, greeting.year)) },
          ]}
        />
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  prayers: { gap: 8 },
  under: { paddingTop: 14, borderTopWidth: StyleSheet.hairlineWidth, borderColor: color.glassEdge },
});
