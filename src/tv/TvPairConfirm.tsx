import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { TvPairing } from '@/core/tv/pairing';
import { Text } from '@/src/platform/text';
import { tvs } from '@/src/state/tvs';
import { Button } from '@/src/ui/controls/Button';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { FailedLine } from '@/src/ui/rows';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Props = { pairing: TvPairing; onCancel: () => void };

/** Explains what pairing means, and asks the user to confirm it. */
export function TvPairConfirm({ pairing, onCancel }: Props) {
  const { t } = useI18n();
  const isPaired = tvs.use((registry) => registry.pairingOf(pairing.tv) !== null);
  const [saveFailed, setSaveFailed] = useState(false);
  const pair = async () => {
    if (!(await tvs.add(pairing))) return setSaveFailed(true);
    router.dismissTo({ pathname: '/tvs/[tv]', params: { tv: pairing.tv, paired: '1' } });
  };
  const lines = [
    pairing.ip ? t('tvs.pair.ask.where', { ip: pairing.ip }) : t('tvs.pair.ask.noAddress'),
    t('tvs.pair.ask.what'),
    t('tvs.pair.ask.server'),
  ];
  return (
    <Glass strip style={styles.panel}>
      <View testID="pair.confirm" style={styles.body}>
        <Text role="heading" style={text.title}>
          {t('tvs.pair.ask')}
        </Text>
        <Text testID="pair.confirm.name" style={[text.name, { color: color.gold }]}>
          {pairing.name}
        </Text>
        {lines.map((line) => (
          <Text key={line} style={text.body}>
            {line}
          </Text>
        ))}
        {isPaired && <Text style={[text.body, { color: color.gold }]}>{t('tvs.pair.ask.again')}</Text>}
        {saveFailed && <FailedLine text={t('tvs.pair.saveFailed')} />}
        <Button testID="pair.confirm.yes" label={t('tvs.pair.yes')} onPress={pair} />
        <Button outlined testID="pair.confirm.no" label={t('tvs.pair.no')} onPress={onCancel} />
      </View>
    </Glass>
  );
}

const styles = StyleSheet.create({
  panel: { marginTop: 16 },
  body: { gap: 14, padding: 20 },
});
