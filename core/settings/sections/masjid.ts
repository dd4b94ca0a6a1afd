import type { Settings } from '@/core/document/document';
import {
  IQAMAH_CHIME_OPTIONS,
  JUMUAH_LABEL_MAX,
  JUMUAH_SESSIONS_MAX,
  MASJID_NAME_MAX,
  MASJID_URL_MAX,
} from '@/core/document/masjid-terms';
import type { JumuahSession } from '@/core/document/masjid-times';
import { field, settingsField, subfield } from '@/core/document/settings-fields';
import { nextEidTime } from '@/core/masjid/eid-draft';
import { masjidName, masjidZone } from '@/core/masjid/in-force';
import { withJumuah } from '@/core/masjid/iqamah-edit';
import { setEidPrayer, setJumuahSessions } from '@/core/masjid/marks';
import { vendorName } from '@/core/masjid/source-line';
import { joinWithDots } from '@/core/masjid/times-text';
import { FARD } from '@/core/prayer/terms';
import {
  choiceRow,
  forDevice,
  type RowsContext,
  type SettingsActions,
  type SettingsRow,
} from '@/core/settings/rows';
import type { ReadMasjidSite } from '@/core/settings/site-import';
import type { TextKey } from '@/core/text/en';
import { cityIfOtherTime } from '@/core/text/zone-times';

export function masjidRows(context: RowsContext, actions: SettingsActions): SettingsRow[] {
  const { i18n, now, readMasjidSite } = context;
  const { t } = i18n;
  const say = (key: TextKey) => t(forDevice(context, key));
  return [
    {
      id: 'yourMasjid',
      kind: 'action',
      label: t('settings.masjid.yours'),
      help: t('settings.masjid.yours.help'),
      value: (settings) => masjidName(settings, now()),
      ok: actions.openMasjid,
    },
    ...(readMasjidSite ? [siteRow(context, readMasjidSite)] : []),
    {
      id: 'masjid',
      kind: 'text',
      label: t('settings.friday.masjid'),
      // Also explains the times in the rows below.
      help: (settings) =>
        joinWithDots([
          cityIfOtherTime(i18n, masjidZone(settings), now(), 'now'),
          say('settings.friday.masjid.help'),
        ]),
      max: MASJID_NAME_MAX,
      placeholder: t('settings.friday.masjid.placeholder'),
      ...subfield(settingsField('friday'), 'masjid'),
    },
    ...FARD.map(
      (prayer): SettingsRow => ({
        id: `iqamah-${prayer}`,
        kind: 'iqamah',
        label: t('settings.iqamahFor', { prayer: i18n.prayer(prayer) }),
        prayer,
      }),
    ),
    choiceRow({
      id: 'iqamahChime',
      label: t('settings.masjid.chime'),
      help: t('settings.masjid.chime.help.adhan'),
      field: subfield(settingsField('masjid'), 'chimeMinutes'),
      offers: IQAMAH_CHIME_OPTIONS,
      text: (minutes) => (minutes ? t('settings.chime.before', { minutes }) : t('settings.off')),
      only: 'tv',
    }),
    ...Array.from({ length: JUMUAH_SESSIONS_MAX }, (_, index) => jumuahRows(context, index)).flat(),
    {
      id: 'eidPrayer',
      kind: 'time',
      label: t('settings.masjid.eid'),
      help: say('settings.masjid.eid.help'),
      first: () => nextEidTime([]),
      ...field(
        ({ masjid }) => masjid.eidPrayer,
        (settings, minute) => setEidPrayer(settings, minute, now()),
      ),
    },
  ];
}

const siteRow = (context: RowsContext, readSite: ReadMasjidSite): SettingsRow => ({
  id: 'masjidImport',
  kind: 'masjidUrl',
  label: context.i18n.t('settings.masjid.link'),
  help: (settings) =>
    masjidSourceLine(context, settings) || context.i18n.t(forDevice(context, 'settings.masjid.link.help')),
  get: ({ masjid }) => masjid.source?.url ?? '',
  max: MASJID_URL_MAX,
  placeholder: context.i18n.t('settings.masjid.link.placeholder'),
  readSite,
});

/** The rows of one Friday session. They appear once the session before it has a time. */
function jumuahRows(context: RowsContext, index: number): SettingsRow[] {
  const { t } = context.i18n;
  const first = index === 0;
  const id = (name: string) => (first ? name : `${name}-${index + 1}`);
  const label = (part: 'khutbah' | 'prayer' | 'label') =>
    first
      ? t(`settings.friday.${part}`)
      : t(`settings.friday.session.${part}`, { session: t(`jumuah.session.${index + 1}` as TextKey) });
  const time = (name: string, of: 'khutbah' | 'prayer'): SettingsRow => ({
    id: id(name),
    kind: 'time',
    label: label(of),
    help: t(first ? 'settings.friday.time.help' : 'settings.friday.session.help'),
    shown: ({ friday }) => friday.sessions.length >= index,
    ...sessionField(context, index, of),
  });
  return [
    time('khutbah', 'khutbah'),
    time('jumuahPrayer', 'prayer'),
    {
      id: id('jumuahLabel'),
      kind: 'text',
      label: label('label'),
      help: t(forDevice(context, 'settings.friday.label.help')),
      shown: ({ friday }) => friday.sessions.length > index,
      max: JUMUAH_LABEL_MAX,
      placeholder: t('settings.friday.label.placeholder'),
      ...sessionField(context, index, 'label'),
    },
  ];
}

const NO_SESSION: JumuahSession = { khutbah: null, prayer: null, label: '' };

/** Keeps sessions sorted by time, and drops one without any time. */
const sessionField = <Key extends keyof JumuahSession>({ now }: RowsContext, index: number, key: Key) =>
  field<JumuahSession[Key]>(
    ({ friday }) => (friday.sessions[index] ?? NO_SESSION)[key],
    (settings, value) => {
      const { sessions } = settings.friday;
      const before = sessions[index] ?? NO_SESSION;
      const session =
        key !== 'label' && typeof value === 'number'
          ? { ...before, ...withJumuah(before, key, value) }
          : { ...before, [key]: value };
      const all = [...sessions.slice(0, index), session, ...sessions.slice(index + 1)];
      return setJumuahSessions(settings, all, now());
    },
  );

/** The source of the masjid's timetable, or "". */
function masjidSourceLine({ i18n }: RowsContext, { masjid: { source } }: Settings): string {
  if (!source) return '';
  const { t } = i18n;
  const date = i18n.dateWith(new Date(source.fetchedAt), { month: 'short', day: 'numeric' });
  const vendor = vendorName(source.vendor, i18n);
  const name = source.name || vendor;
  const from =
    source.confidence === 'feed'
      ? t('settings.masjid.link.source', { name, vendor, date })
      : t('settings.masjid.link.sourcePage', { name, date });
  return `${from} ${t('settings.masjid.link.followed')}`;
}
