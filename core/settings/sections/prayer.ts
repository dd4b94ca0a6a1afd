import { field, settingsField, subfield } from '@/core/document/settings-fields';
import { ADJUSTMENT_LIMIT } from '@/core/document/terms';
import { withSchool } from '@/core/document/updaters';
import { FAJR_ENDS, FARD, METHODS, SCHOOLS } from '@/core/prayer/terms';
import { choiceRow, type RowsContext, type SettingsRow, signed } from '@/core/settings/rows';

/** The place of a TV, which has no location of its own. */
export function locationRows({ i18n: { t } }: RowsContext): SettingsRow[] {
  const coordinate = (id: 'lat' | 'lng', limit: number): SettingsRow => ({
    id,
    kind: 'number',
    label: t(`settings.${id}`),
    help: t('settings.coords.help'),
    min: -limit,
    max: limit,
    step: 0.01,
    text: (value) => t('settings.degrees', { value: value.toFixed(2) }),
    // Drops the name and the zone, which belonged to the old place.
    ...field(
      ({ location }) => location[id],
      (settings, value) => {
        const { lat, lng } = settings.location;
        return { ...settings, location: { label: t('settings.location.custom'), lat, lng, [id]: value } };
      },
    ),
  });
  return [coordinate('lat', 90), coordinate('lng', 180)];
}

export function prayerRows({ i18n }: RowsContext): SettingsRow[] {
  const { t } = i18n;
  return [
    choiceRow({
      id: 'method',
      label: t('settings.method'),
      field: settingsField('method'),
      offers: METHODS,
      text: (method) => t(`settings.method.${method}`),
    }),
    choiceRow({
      id: 'school',
      label: t('settings.school'),
      help: t('settings.school.help'),
      field: { get: ({ school }) => school, set: withSchool },
      offers: SCHOOLS,
      text: (school) => t(`settings.school.${school}`),
    }),
    choiceRow({
      id: 'fajrEnd',
      label: t('settings.fajrEnd'),
      help: t('settings.fajrEnd.help'),
      field: settingsField('fajrDisplayEnd'),
      offers: FAJR_ENDS,
      text: (end) => t(`settings.fajrEnd.${end}`),
    }),
    ...FARD.map((each): SettingsRow => {
      const prayer = i18n.prayer(each);
      return {
        id: `adj-${each}`,
        kind: 'number',
        label: t('settings.adjustFor', { prayer }),
        help: t('settings.adjust.help', { prayer }),
        min: -ADJUSTMENT_LIMIT,
        max: ADJUSTMENT_LIMIT,
        step: 1,
        text: (minutes) => {
          const { sign, size } = signed(minutes);
          return size ? t('settings.adjust.minutes', { sign, minutes: size }) : t('settings.adjust.none');
        },
        ...subfield(settingsField('adjustments'), each),
      };
    }),
  ];
}
