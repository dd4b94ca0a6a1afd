import { MASJID_EMAIL_MAX, MASJID_PHONE_MAX, type MasjidRelation } from '@/core/document/masjid-terms';
import { emailDropped, type MasjidAddFields } from '@/core/masjid/add-form';
import type { Facility } from '@/core/masjid/facilities';
import { Chips } from '@/src/ui/controls/Chips';
import { TextField } from '@/src/ui/controls/TextField';
import { useI18n } from '@/src/ui/i18n';
import { FormPart, Note } from './parts';

const OFFERED: readonly Facility[] = [
  'sisters',
  'parking',
  'wheelchair',
  'wudu',
  'elevator',
  'weekendSchool',
];

type Props = { fields: MasjidAddFields; onChange: (fields: Partial<MasjidAddFields>) => void };

/** Fields for what an added masjid offers, and for who adds it. */
export function AboutFields({ fields, onChange }: Props) {
  const { t } = useI18n();
  const { shared, email } = fields;
  return (
    <>
      <FormPart title={t('masjidAdd.facilities')} hint={t('masjidAdd.optional')}>
        <Chips
          multi
          label={t('masjidAdd.facilities')}
          options={OFFERED.map((value) => ({ value, label: t(`facility.${value}`), icon: value }))}
          value={fields.facilities}
          onChange={(facilities) => onChange({ facilities })}
        />
      </FormPart>

      <FormPart title={t('masjidAdd.phone')} hint={t('masjidAdd.optional')}>
        <TextField
          icon="phone"
          label={t('masjidAdd.phone')}
          placeholder={t('masjidAdd.phone.placeholder')}
          value={fields.phone}
          onChangeText={(phone) => onChange({ phone })}
          maxLength={MASJID_PHONE_MAX}
          inputMode="tel"
        />
      </FormPart>

      <FormPart title={t('masjidAdd.you')} hint={t('masjidAdd.optional')}>
        <Chips
          label={t('masjidAdd.you')}
          options={[
            { value: 'pray', label: t('masjidAdd.you.pray'), icon: 'masjid' },
            { value: 'committee', label: t('masjidAdd.you.committee'), icon: 'people' },
          ]}
          value={fields.relation}
          onChange={(relation) => onChange({ relation: relation as MasjidRelation })}
        />
        {shared && (
          <TextField
            icon="mail"
            label={t('masjidAdd.email.placeholder')}
            value={email}
            onChangeText={(typed) => onChange({ email: typed })}
            maxLength={MASJID_EMAIL_MAX}
            inputMode="email"
            autoCapitalize="none"
            autoCorrect={false}
            invalid={emailDropped(fields)}
          />
        )}
        {shared && emailDropped(fields) && <Note bad>{t('mtab.add.email.bad')}</Note>}
      </FormPart>
    </>
  );
}
