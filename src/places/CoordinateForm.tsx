import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { typedCoordinates } from '@/core/places/chosen-place';
import type { GeoPoint } from '@/core/prayer/geo';
import { Button } from '@/src/ui/controls/Button';
import { TextField } from '@/src/ui/controls/TextField';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

const LENGTH_MAX = 12;

/** Takes typed coordinates, for places that aren't listed. */
export function CoordinateForm({
  disabled,
  onPoint,
}: {
  disabled: boolean;
  onPoint: (point: GeoPoint) => void;
}) {
  const { t } = useI18n();
  const [latitude, setLatitude] = useState('');
  const [longitude, setLongitude] = useState('');
  const point = typedCoordinates(latitude, longitude);
  const bad = !point && latitude.trim() !== '' && longitude.trim() !== '';
  return (
    <View style={styles.form}>
      <View style={styles.fields}>
        <Degrees label={t('firstRun.place.lat')} value={latitude} onChangeText={setLatitude} />
        <Degrees label={t('firstRun.place.lng')} value={longitude} onChangeText={setLongitude} />
      </View>
      <LiveText style={[text.help, bad && { color: color.error }]}>
        {t(bad ? 'firstRun.place.coordsBad' : 'firstRun.place.coordsHelp')}
      </LiveText>
      <Button
        outlined
        label={t('firstRun.place.useCoords')}
        disabled={disabled || !point}
        onPress={() => point && onPoint(point)}
      />
    </View>
  );
}

type DegreesProps = { label: string; value: string; onChangeText: (text: string) => void };

const Degrees = (field: DegreesProps) => (
  <TextField
    keyboardType="numbers-and-punctuation"
    autoCorrect={false}
    maxLength={LENGTH_MAX}
    style={styles.degrees}
    {...field}
  />
);

const styles = StyleSheet.create({
  form: { gap: 12 },
  fields: { flexDirection: 'row', gap: 12 },
  degrees: { flex: 1, minWidth: 0 },
});
