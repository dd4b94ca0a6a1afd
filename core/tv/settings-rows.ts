import type { Settings } from '@/core/document/document';
import { isRecord } from '@/core/json';
import { FARD } from '@/core/prayer/terms';
import type { RowsContext, SettingsRow } from '@/core/settings/rows';
import type { SettingsSectionModel } from '@/core/settings/sections';
import type { TextKey } from '@/core/text/en';
import { type TvState, tvCan } from './messages';

// The settings of a TV that the phone can change.

const TV_SHORT_LIST: readonly { title: TextKey; rows: readonly string[] }[] = [
  {
    title: 'tvs.set.group.adhan',
    rows: [...FARD.map((prayer) => `adhan-${prayer}`), 'adhanVolume', 'style', 'dua', 'artMode'],
  },
  {
    title: 'tvs.set.group.screens',
    rows: [
      'ambAyah',
      'ambNames',
      'ambCalendar',
      'scene',
      'prayerLook',
      'brightness',
      'animation',
      'textSize',
      'clock',
    ],
  },
  { title: 'tvs.set.group.quran', rows: ['reciter'] },
];

const ROW_PATHS: Readonly<Record<string, readonly string[]>> = {
  ...Object.fromEntries(
    FARD.map((prayer) => [
      `adhan-${prayer}`,
      ['enabled', 'delayMinutes', 'sound', 'silent'].map((field) => `adhan.${field}.${prayer}`),
    ]),
  ),
  adhanVolume: ['adhan.volume'],
  style: ['adhan.style'],
  dua: ['adhan.dua'],
  artMode: ['adhan.artMode'],
  ambAyah: ['ambient.ayah'],
  ambNames: ['ambient.names'],
  ambCalendar: ['ambient.calendar'],
  scene: ['ambient.scene'],
  prayerLook: ['display.prayerLook'],
  brightness: ['display.brightness'],
  animation: ['display.animation'],
  textSize: ['display.textSize'],
  clock: ['display.clock'],
  reciter: ['quran.reciter'],
};

/** The paths of the settings that a row changes. */
export const tvRowPaths = (id: string): readonly string[] =>
  Object.hasOwn(ROW_PATHS, id) ? ROW_PATHS[id] : [];

/** What the rows need to know of the TV. */
export const tvRowsContext = (state: TvState | null): Pick<RowsContext, 'idleShows' | 'takesCatalog'> => ({
  idleShows: tvCan(state, 'screensaver') ? 'screensaver' : tvCan(state, 'art-mode') ? 'art' : null,
  takesCatalog: tvCan(state, 'catalog'),
});

/** Only newer TVs have these rows: they are shown if the TV's settings have their fields. */
const TV_LATER_ROWS = ['clock'];

const tvDocHas = (document: unknown, path: string) =>
  path.split('.').reduce<unknown>((at, step) => (isRecord(at) ? at[step] : undefined), document) !==
  undefined;

type TvRows = { title: TextKey; rows: SettingsRow[] };

/** `settings` are the TV's `sentSettings` with all missing fields filled in. */
export function tvShortList(
  sections: readonly SettingsSectionModel[],
  settings: Settings,
  sentSettings: unknown,
): TvRows[] {
  const isKnown = (id: string) =>
    !TV_LATER_ROWS.includes(id) || tvRowPaths(id).every((path) => tvDocHas(sentSettings, path));
  const rows = sections
    .flatMap((section) => section.rows)
    .filter((row) => row.kind !== 'action' && isKnown(row.id) && row.shown?.(settings) !== false);
  return TV_SHORT_LIST.map(({ title, rows: ids }) => ({
    title,
    rows: ids.flatMap((id) => rows.find((row) => row.id === id) ?? []),
  })).filter((group) => group.rows.length > 0);
}
