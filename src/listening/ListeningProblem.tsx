import { StyleSheet } from 'react-native';
import { TextLink } from '@/src/ui/controls/TextLink';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { getModelAgain, useListeningFailure } from './listener-engine';

/** Explains why listening failed, and what to do. Renders nothing while it works. */
export function ListeningProblem() {
  const { t } = useI18n();
  const failure = useListeningFailure();
  if (!failure) return null;
  return (
    <Glass strip style={styles.card} testID="listening.trouble">
      <LiveText alert style={[text.body, { color: color.error }]}>
        {t(`listen.error.${failure}`)}
      </LiveText>
      {failure === 'load' && <TextLink label={t('listen.model.again')} onPress={getModelAgain} />}
    </Glass>
  );
}

const styles = StyleSheet.create({ card: { padding: 18, gap: 6 } });
