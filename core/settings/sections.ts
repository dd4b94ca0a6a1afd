import type { TextKey } from '@/core/text/en';
import type { RowsContext, SettingsActions, SettingsRow } from './rows';
import { adhanRows } from './sections/adhan';
import { calendarRows, ramadanRows } from './sections/calendar';
import { ambientRows, displayRows } from './sections/display';
import { hifzRows, listenerRows } from './sections/hifz';
import { masjidRows } from './sections/masjid';
import { locationRows, prayerRows } from './sections/prayer';
import { quranRows } from './sections/quran';

const SECTIONS = {
  location: locationRows,
  prayer: prayerRows,
  adhan: adhanRows,
  ambient: ambientRows,
  quran: quranRows,
  calendar: calendarRows,
  masjid: masjidRows,
  ramadan: ramadanRows,
  display: displayRows,
  hifz: hifzRows,
  listener: listenerRows,
} satisfies Record<string, (context: RowsContext, actions: SettingsActions) => SettingsRow[]>;

type SectionId = keyof typeof SECTIONS;
export type SettingsSectionModel = { id: SectionId; label: TextKey; rows: readonly SettingsRow[] };

/** Sections that only one device has. A phone sets its place on a screen of its own. */
const ONLY: Partial<Record<SectionId, RowsContext['device']>> = {
  location: 'tv',
  hifz: 'phone',
  listener: 'phone',
};

/** All settings of a device. */
export function buildSections(context: RowsContext, actions: SettingsActions): SettingsSectionModel[] {
  const { device } = context;
  const ids = Object.keys(SECTIONS) as SectionId[];
  return ids
    .filter((id) => (ONLY[id] ?? device) === device)
    .map((id) => ({
      id,
      label: `settings.group.${id}`,
      rows: SECTIONS[id](context, actions).filter(
        ({ only = device, kind }) => only === device && (device === 'phone' || kind !== 'action'),
      ),
    }));
}
