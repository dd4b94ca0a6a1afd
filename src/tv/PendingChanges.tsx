import { StyleSheet, View } from 'react-native';
import { waitingChanges } from '@/core/tv/sent-changes';
import { earlierChanges, type TvView } from '@/core/tv/status';
import { Text } from '@/src/platform/text';
import { tvs } from '@/src/state/tvs';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';

/** The changes that wait until the TV is on, each with a button to cancel it. */
export function PendingChanges({ view, onMessage }: { view: TvView; onMessage: (text: string) => void }) {
  const { t, number } = useI18n();
  const { sent, pairing } = view;
  const changes = waitingChanges(sent).flatMap(({ id, what, parts = [what] }) =>
    parts.map((part, index) => ({ id, index, what: part || t('tvs.what.settings') })),
  );
  const earlier = earlierChanges(view);
  const count = changes.length + earlier;
  if (count === 0) return null;
  const cancel = async (id: string, index: number, what: string) => {
    const cancelled = await tvs.cancel(pairing.tv, id, index);
    onMessage(cancelled ? t('tvs.waiting.cancelled', { what }) : t('tvs.waiting.cancelFailed'));
  };
  return (
    <Glass strip style={styles.card}>
      <Text style={text.name}>
        {count === 1 ? t('tvs.waiting.one') : t('tvs.waiting.other', { count: number(count) })}
      </Text>
      {changes.map(({ id, index, what }) => (
        <View key={`${id} ${index}`} style={styles.line}>
          <Text style={[text.body, styles.what]}>{what}</Text>
          <SmallButton
            kind="quiet"
            testID="tv.cancel"
            label={t('tvs.waiting.cancel')}
            accessibilityLabel={`${t('tvs.waiting.cancel')}: ${what}`}
            onPress={() => cancel(id, index, what)}
          />
        </View>
      ))}
      {Array.from({ length: earlier }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: nothing more is known of them
        <Text key={index} style={text.body}>
          {t('tvs.waiting.earlier')}
        </Text>
      ))}
      <Text style={text.help}>{t('tvs.waiting.help')}</Text>
    </Glass>
  );
}

const styles = StyleSheet.create({
  card: { marginTop: 16, padding: 18, gap: 8 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  what: { flex: 1 },
});
