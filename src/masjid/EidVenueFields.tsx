import type { Ref } from 'react';
import type { TextInput } from 'react-native';
import { EID_NOTES_MAX, EID_VENUE_NAME_MAX, MASJID_ADDRESS_MAX } from '@/core/document/masjid-terms';
import type { EidDraft } from '@/core/masjid/eid-draft';
import { Segmented } from '@/src/ui/controls/Segmented';
import { TextField } from '@/src/ui/controls/TextField';
import { useI18n } from '@/src/ui/i18n';
import { Note } from './parts';

type VenueFields = EidDraft['venue'];
type VenueProps = {
  venue: VenueFields;
  name: Ref<TextInput>;
  refused: boolean;
  onChange: (venue: VenueFields) => void;
};

/** Fields for the place of the Eid prayer, if it isn't held at the masjid. */
export function EidVenueFields({ venue, name: field, refused, onChange }: VenueProps) {
  const { t } = useI18n();
  const { name, address, notes, outdoor } = venue;
  const missing = refused && !name.trim() && !address.trim();
  return (
    <>
      <TextField
        ref={field}
        icon="masjid"
        label={t('eid.edit.venueName')}
        value={name}
        onChangeText={(text) => onChange({ ...venue, name: text })}
        maxLength={EID_VENUE_NAME_MAX}
        invalid={missing}
      />
      {missing && <Note bad>{t('eid.edit.needName')}</Note>}
      <TextField
        icon="mapPin"
        label={t('eid.edit.venueAddress')}
        value={address}
        onChangeText={(text) => onChange({ ...venue, address: text })}
        maxLength={MASJID_ADDRESS_MAX}
      />
      <Segmented
        label={t('eid.edit.where')}
        options={[
          { value: false, label: t('eid.edit.inside') },
          { value: true, label: t('eid.edit.outside') },
          { value: null, label: t('eid.edit.notSaid') },
        ]}
        value={outdoor}
        onChange={(next) => onChange({ ...venue, outdoor: next })}
      />
      <TextField
        icon="note"
        label={t('eid.edit.notes')}
        value={notes}
        onChangeText={(text) => onChange({ ...venue, notes: text })}
        maxLength={EID_NOTES_MAX}
      />
    </>
  );
}
