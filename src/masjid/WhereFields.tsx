import { useEffect, useEffectEvent, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { MASJID_ADDRESS_MAX } from '@/core/document/masjid-terms';
import { formPoint, type MasjidAddFields } from '@/core/masjid/add-form';
import type { DirectoryMasjid } from '@/core/masjid/directory';
import { parseDegrees } from '@/core/prayer/geo';
import { nameOfFix, requestFix } from '@/src/places/locate';
import { Text } from '@/src/platform/text';
import { Button } from '@/src/ui/controls/Button';
import { Chips } from '@/src/ui/controls/Chips';
import { TextField } from '@/src/ui/controls/TextField';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { KnownMasjids } from './KnownMasjids';
import { Note } from './parts';
import { useSuggestions } from './use-suggestions';

type Props = {
  fields: MasjidAddFields;
  onChange: (fields: Partial<MasjidAddFields>) => void;
  /** The user has tried to save without a place. */
  missing: boolean;
  /** Called when the user picks a masjid that the directory has already. */
  onKnown: (masjid: DirectoryMasjid) => void;
};

/** Fields for the place of a masjid that is being added. */
export function WhereFields({ fields, onChange, missing, onKnown }: Props) {
  const { t } = useI18n();
  const { where } = fields;
  return (
    <>
      <Chips
        label={t('masjidAdd.where')}
        options={[
          { value: 'here', label: t('masjidAdd.where.here'), icon: 'locate' },
          { value: 'coords', label: t('masjidAdd.where.coords'), icon: 'mapPin' },
          { value: 'address', label: t('masjidAdd.where.address'), icon: 'keyboard' },
        ]}
        value={where}
        onChange={(chosen) => onChange({ where: chosen as MasjidAddFields['where'] })}
      />
      {missing && <Note bad>{t('masjidAdd.needWhere')}</Note>}
      {where === 'here' && <Here here={fields.here} onHere={(here) => onChange({ here })} />}
      {where === 'coords' && <Coordinates fields={fields} onChange={onChange} />}
      {where === 'address' && <Address fields={fields} onChange={onChange} />}
      <KnownMasjids fields={fields} onKnown={onKnown} />
    </>
  );
}

type HereProps = { here: MasjidAddFields['here']; onHere: (here: MasjidAddFields['here']) => void };

function Here({ here, onHere }: HereProps) {
  const i18n = useI18n();
  const { t } = i18n;
  const [state, setState] = useState<'idle' | 'finding' | 'failed'>('idle');
  const locate = async () => {
    setState('finding');
    onHere(null);
    const fix = await requestFix(20_000).catch(() => 'nofix' as const);
    if (typeof fix === 'string') return setState('failed');
    const { label } = await nameOfFix(fix, i18n);
    onHere({ ...fix, label });
    setState('idle');
  };
  const begin = useEffectEvent(() => {
    if (!here) void locate();
  });
  useEffect(() => begin(), []); // to choose this way is the wish to be found
  if (state === 'finding') {
    return (
      <View style={styles.line}>
        <ActivityIndicator size="small" color={color.aqua} />
        <Note>{t('masjidAdd.where.here.finding')}</Note>
      </View>
    );
  }
  if (here) return <Note>{t('masjidAdd.where.here.note', { place: here.label })}</Note>;
  return (
    <>
      <Note bad>{t('masjidAdd.where.here.failed')}</Note>
      <Button outlined icon="retry" label={t('masjidAdd.where.here')} onPress={locate} />
    </>
  );
}

function Coordinates({ fields, onChange }: Pick<Props, 'fields' | 'onChange'>) {
  const { t } = useI18n();
  const { latitude, longitude } = fields;
  const none = !latitude.trim() && !longitude.trim();
  const good = none || formPoint(fields) !== null;
  return (
    <>
      <View style={styles.pair}>
        <Degrees of="lat" most={90} value={latitude} onChange={(typed) => onChange({ latitude: typed })} />
        <Degrees of="lng" most={180} value={longitude} onChange={(typed) => onChange({ longitude: typed })} />
      </View>
      <Note bad={!good}>{t(good ? 'mtab.add.coords.note' : 'masjidAdd.where.coords.bad')}</Note>
    </>
  );
}

const DEGREES_MAX = 12;

type DegreesProps = {
  of: 'lat' | 'lng';
  most: 90 | 180;
  value: string;
  onChange: (typed: string) => void;
};

function Degrees({ of, most, value, onChange }: DegreesProps) {
  const { t } = useI18n();
  return (
    <View style={styles.half}>
      <Text aria-hidden style={text.detail}>
        {t(`masjidAdd.${of}`)}
      </Text>
      <TextField
        icon="mapPin"
        label={t(`masjidAdd.${of}`)}
        placeholder={t(`masjidAdd.${of}.placeholder`)}
        value={value}
        onChangeText={onChange}
        keyboardType="numbers-and-punctuation"
        autoCorrect={false}
        maxLength={DEGREES_MAX}
        invalid={value.trim() !== '' && parseDegrees(value, most) === null}
      />
    </View>
  );
}

function Address({ fields, onChange }: Pick<Props, 'fields' | 'onChange'>) {
  const { t } = useI18n();
  const { address, shared } = fields;
  const { suggestions, take } = useSuggestions(shared ? address : null);
  return (
    <>
      <TextField
        icon="mapPin"
        label={t('masjidAdd.where.address')}
        placeholder={t('masjidAdd.where.address.placeholder')}
        value={address}
        onChangeText={(typed) => onChange({ address: typed })}
        maxLength={MASJID_ADDRESS_MAX}
        autoCapitalize="words"
      />
      {suggestions.labels.length > 0 && (
        <Glass strip role="group" aria-label={t('mtab.add.suggest.heading')} style={styles.box}>
          {suggestions.labels.map((label) => (
            <Pressable
              key={label}
              role="button"
              onPress={() => {
                take(label);
                onChange({ address: label });
              }}
              style={({ pressed }) => [styles.suggestion, pressed && { opacity: 0.7 }]}
            >
              <Icon name="mapPin" size={18} color={color.aqua} />
              <Text style={[text.body, styles.grow]}>{label}</Text>
            </Pressable>
          ))}
          {suggestions.attribution !== '' && (
            <Text style={[text.fine, styles.attribution]}>{suggestions.attribution}</Text>
          )}
        </Glass>
      )}
      {shared && <Note>{t('mtab.add.suggest.note')}</Note>}
    </>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  pair: { flexDirection: 'row', gap: 12 },
  half: { flex: 1, minWidth: 0, gap: 6 },
  grow: { flex: 1 },
  box: { gap: 10, padding: 16 },
  suggestion: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 12 },
  attribution: { textAlign: 'right' },
});
