import type { Settings } from '@/core/document/document';
import type { TextKey } from '@/core/text/en';
import type { SettingsRow } from './rows';
import type { SettingsSectionModel } from './sections';

// The phone's settings screens: how their rows are grouped, and the doors between them.

/** A line that opens another screen or shows a fact, instead of a setting. */
export type Door =
  | 'masjidTimes'
  | 'reading'
  | 'reciter'
  | 'car'
  | 'hifzSetup'
  | 'companion'
  | 'clock'
  | 'backupPhone'
  | 'afresh'
  | 'version'
  | 'update'
  | 'privacy'
  | 'sources'
  | 'website'
  | 'log';

/** A row's id, or a door. */
type ScreenEntry = string | { door: Door };

type SettingsScreenLayout = {
  title: TextKey;
  lead?: TextKey;
  /** Shows a warning at the top if the adhan can't ring. */
  status?: true;
  groups: readonly { title?: TextKey; entries: readonly ScreenEntry[] }[];
};

export const SCREENS = {
  adhan: {
    title: 'settings.group.adhan',
    status: true,
    groups: [
      {
        entries: [
          'adhanSound',
          'style',
          'adhan-fajr',
          'adhan-dhuhr',
          'adhan-asr',
          'adhan-maghrib',
          'adhan-isha',
        ],
      },
      { title: 'settingsR3.adhan.group.notices', entries: ['windowNotice', 'adhanInCar'] },
      { title: 'settingsR3.adhan.group.masjid', entries: [{ door: 'masjidTimes' }] },
      { title: 'settingsR3.adhan.group.screen', entries: ['adhanWords', 'adhanTranslit', 'dua'] },
      { title: 'settingsR3.adhan.group.test', entries: ['testAdhan', 'testFajrAdhan'] },
    ],
  },
  ambient: {
    title: 'settingsR3.home',
    groups: [
      {
        title: 'settingsR3.home.group.screens',
        entries: ['ambAyah', 'ambNames', 'ambFalak', 'ambCalendar'],
      },
      { title: 'settingsR3.home.group.stage', entries: ['scene'] },
      { title: 'settingsR3.home.group.rail', entries: ['railIqamah'] },
    ],
  },
  quran: {
    title: 'settings.group.quran',
    groups: [
      {
        title: 'settingsR3.quran.group.reading',
        entries: [{ door: 'reading' }, 'quranWords', 'readerNativeText'],
      },
      {
        title: 'settingsR3.quran.group.listening',
        entries: [
          { door: 'reciter' },
          'quranVoice',
          'quranSpeed',
          'quranPause',
          'quranContinue',
          'quranSajdah',
        ],
      },
      {
        title: 'settingsR3.quran.group.ayah',
        entries: ['quranArabic', 'quranTranslation', 'collection', 'translation'],
      },
      { title: 'settingsR3.quran.group.car', entries: [{ door: 'car' }, 'carDownloads'] },
    ],
  },
  hifz: {
    title: 'settings.group.hifz',
    groups: [
      { entries: [{ door: 'hifzSetup' }] },
      {
        title: 'settingsR3.hifz.group.lesson',
        entries: ['hifzNewAyahs', 'hifzRepeats', 'hifzTerms', 'hifzHint'],
      },
      {
        title: 'settingsR3.hifz.group.help',
        entries: ['hifzTalqin', 'hifzHaptics', 'hifzBreaths', 'hifzMeaning', 'hifzOpeningAyah'],
      },
    ],
  },
  calendar: {
    title: 'settingsR3.calendar',
    groups: [
      { title: 'settingsR3.calendar.group.hijri', entries: ['hijriAdjust', 'hijriMaghrib'] },
      {
        title: 'settingsR3.calendar.group.ramadanEid',
        entries: [{ door: 'companion' }, 'taraweeh', 'readingPlan', 'eidPrayer'],
      },
      { title: 'settingsR3.calendar.group.fasts', entries: ['fasting'] },
    ],
  },
  display: {
    title: 'settings.group.display',
    groups: [{ entries: ['textSize', { door: 'clock' }, 'animation'] }],
  },
  backup: {
    title: 'settingsR3.backup',
    lead: 'settingsR3.backup.lead',
    groups: [{ entries: [{ door: 'backupPhone' }] }, { entries: [{ door: 'afresh' }] }],
  },
  about: {
    title: 'settingsR3.about',
    groups: [
      { entries: [{ door: 'version' }, { door: 'update' }] },
      { entries: [{ door: 'privacy' }, { door: 'sources' }, { door: 'website' }] },
      { entries: [{ door: 'log' }] },
    ],
  },
} satisfies Record<string, SettingsScreenLayout>;

export type ScreenId = keyof typeof SCREENS;

type ScreenItem = { door: Door } | { row: SettingsRow };
type SettingsScreenView = Omit<SettingsScreenLayout, 'title' | 'groups'> & {
  title: TextKey;
  groups: { title?: TextKey; items: ScreenItem[] }[];
};

/** Features that some builds lack. */
type Features = { selfUpdates: boolean; car: boolean };

const NEEDS: Partial<Record<string, keyof Features>> = {
  update: 'selfUpdates',
  car: 'car',
  carDownloads: 'car',
};

/** Settings that stay hidden until their feature was tried in a real car. */
export const HIDDEN_ROWS: ReadonlySet<string> = new Set(['adhanInCar']);

const layoutOf = (section: string): SettingsScreenLayout | undefined =>
  Object.hasOwn(SCREENS, section) ? SCREENS[section as ScreenId] : undefined;

/**
 * The content of a settings screen, or null if there is no such screen. A section without a layout, and every section
 * of a TV, shows all its rows.
 */
export function resolveScreen(
  section: string,
  sections: readonly SettingsSectionModel[],
  settings: Settings,
  device: 'phone' | 'tv' = 'phone',
  features: Features = { selfUpdates: false, car: false },
): SettingsScreenView | null {
  const model = sections.find(({ id }) => id === section);
  const layout =
    (device === 'phone' && layoutOf(section === 'ramadan' ? 'calendar' : section)) ||
    (model && {
      title: device === 'phone' && section === 'masjid' ? ('settingsR3.masjidTimes' as const) : model.label,
      groups: [{ entries: model.rows.map(({ id }) => id) }],
    });
  if (!layout) return null;

  const item = (entry: ScreenEntry): ScreenItem[] => {
    const id = typeof entry === 'string' ? entry : entry.door;
    const needed = NEEDS[id];
    if (HIDDEN_ROWS.has(id) || (needed && !features[needed])) return [];
    if (typeof entry !== 'string') return [entry];
    const row = findRow(sections, entry);
    return row && row.shown?.(settings) !== false ? [{ row }] : [];
  };
  const groups = layout.groups.map(({ entries, ...group }) => ({ ...group, items: entries.flatMap(item) }));
  return { ...layout, groups: groups.filter(({ items }) => items.length > 0) };
}

export const findRow = (sections: readonly SettingsSectionModel[], id: string): SettingsRow | undefined =>
  sections.flatMap(({ rows }) => rows).find((row) => row.id === id);
