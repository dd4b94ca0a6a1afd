import { StyleSheet, View } from 'react-native';
import type { OwnBody } from '@/core/plans/own-body';
import { Text } from '@/src/platform/text';
import { useOpenAyah } from '@/src/state/reader-pane';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { type BodyProps, Note, PlanProgress, SumLine } from './body-parts';
import { requestLogSheet } from './sheets';

/** From where to go on, and what was read in the last sittings. */
export function OwnActive({ body, tint, reading }: BodyProps<OwnBody>) {
  const { t } = useI18n();
  const open = useOpenAyah();
  const { progress, place, read, opens, count, log, none } = body;
  return (
    <>
      <PlanProgress progress={progress} place={place} tint={tint} />
      {read !== '' && <Note done text={read} />}
      <View style={styles.buttons}>
        <Button label={t('plan.own.go')} icon="book" onPress={() => open(opens)} style={styles.half} />
        <Button
          outlined
          label={t('plan.own.log')}
          icon="edit"
          onPress={() => requestLogSheet(reading)}
          testID="plan.own.log"
          style={styles.half}
        />
      </View>
      <SumLine label={t('plan.own.read')} value={count} />
      {none !== '' && <Text style={text.help}>{none}</Text>}
      {log.map(({ key, when, range }) => (
        <SumLine key={key} small label={when} value={range} />
      ))}
    </>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  half: { flexGrow: 1, flexBasis: 140, alignSelf: 'auto', paddingHorizontal: 12 },
});
