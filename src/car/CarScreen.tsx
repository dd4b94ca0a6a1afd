import { StyleSheet, View } from 'react-native';
import { car } from '@/src/platform/car';
import { Text } from '@/src/platform/text';
import { Scene } from '@/src/stage/Scene';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { CarPreview } from './CarPreview';

/** Shows what the car offers, so that the user can try it on the phone. */
export function CarScreen() {
  const { t } = useI18n();
  return (
    <View style={styles.screen}>
      <Scene dim />
      {car ? <CarPreview car={car} /> : <Text style={styles.note}>{t('car.unavailable')}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  note: { ...text.body, marginTop: 24, paddingHorizontal: 24, textAlign: 'center' },
});
