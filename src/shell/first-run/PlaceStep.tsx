import { StyleSheet, View } from 'react-native';
import { PlacePicker } from '@/src/places/PlacePicker';
import type { PlaceChosen } from '@/src/places/use-place-choice';
import { useI18n } from '@/src/ui/i18n';
import { NotSaved, StepBar } from './StepPage';

type Props = { refused: boolean; onBack?: () => void; onChosen: PlaceChosen };

export function PlaceStep({ refused, onBack, onChosen }: Props) {
  const { t } = useI18n();
  return (
    <View testID="firstRun.place" style={styles.step}>
      <StepBar title={t('firstRun.place.title')} onBack={onBack} />
      {refused && <NotSaved />}
      <PlacePicker lead={t('firstRun.place.lead')} onChosen={onChosen} />
    </View>
  );
}

const styles = StyleSheet.create({ step: { flex: 1 } });
