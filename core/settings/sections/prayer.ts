import { placeLabel } from '@/core/home/calculation';
import { FAJR_ENDS, FARD, METHODS, SCHOOLS } from '@/core/prayer/terms';
import type { Settings } from '@/core/settings/document';
import {
  at,
  field,
  options,
  part,
  type RowsContext,
  type SettingsActions,
  type SettingsRow,
  signed,
  toggle,
} from '@/core/settings/rows';
import { ADJUSTMENT_LIMIT } from '@/core/settings/terms';

export function locationRows(context: RowsContext, actions: SettingsActions): SettingsRow[] {
  const { t } = context.i18n;
  const coordinate = (id: 'lat' | 'lng', limit: number): SettingsRow => ({
    id,
    kind: 'number',
    label: t(`settings.${id}`),
    help: t('settings.coords.help'),
    min: -limit,
    max: limit,
    step: 0.01,
    text: (value) => t('settings.degrees', { value: value.toFixed(2) }),
    // The name and the zone were those of the place before.
    ...field(
      ({ location }) => location[id],
      (settings, value) => {
        const { lat, lng } = settings.location;
        return { ...settings, location: { label: t('settings.location.custom'), lat, lng, [id]: value } };
      },
    ),
  });
  return [
    {
      id: 'city',
      kind: 'action',
      label: t('settings.location'),
      help: t('settings.location.help.phone'),
      value: (settings) => placeLabel(settings, context.i18n),
      ok: actions.openCityPicker,
    },
    toggle({
      id: 'followLocation',
      label: t('settings.location.follow'),
      help: t('settings.location.follow.help'),
      field: part('followLocation'),
      only: 'phone',
    }),
    toggle({
      id: 'followClosed',
      label: t('settings.location.followClosed'),
      help: (settings) => followClosedHelp(context, settings),
      field: part('followClosed'),
      shown: ({ followLocation }) => followLocation,
      only: 'phone',
    }),
    coordinate('lat', 90),
    coordinate('lng', 180),
  ];
}

/** While it is on, the line tells what keeps it from working. */
export function followClosedHelp(
  { i18n: { t }, locationAlways: now }: Pick<RowsContext, 'i18n' | 'locationAlways'>,
  { followClosed }: Settings,
) {
  if (!followClosed || !now) return t('settings.location.followClosed.help');
  if (!now.held) return t(`settings.location.followClosed.revoked.${now.os}`);
  if (!now.precise) return t(`settings.location.followClosed.imprecise.${now.os}`);
  return t(
    now.unavailable ? 'settings.location.followClosed.unavailable' : 'settings.location.followClosed.help',
  );
}

export function prayerRows({ i18n }: RowsContext): SettingsRow[] {
  const { t } = i18n;
  return [
    options({
      id: 'method',
      label: t('settings.method'),
      field: part('method'),
      offers: METHODS,
      text: (method) => t(`settings.method.${method}`),
    }),
    options({
      id: 'school',
      label: t('settings.school'),
      help: t('settings.school.help'),
      field: part('school'),
      offers: SCHOOLS,
      text: (school) => t(`settings.school.${school}`),
    }),
    options({
      id: 'fajrEnd',
      label: t('settings.fajrEnd'),
      help: t('settings.fajrEnd.help'),
      field: part('fajrDisplayEnd'),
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
        ...at(part('adjustments'), each),
      };
    }),
  ];
}
