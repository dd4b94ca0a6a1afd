/*
 * Works out the readings that the tab shows and builds new settings when one is added or removed.
 * The place in `resume` wins over the stored place of the active reading, so `tabReading` merges
 * the two, and the rows and the card take the active place from there. While nothing is stored,
 * `tabReadings` supplies a first reading, which `addReading` then stores along with the new one.
 * Changes that can't be made return the settings object they were given, so callers can compare by
 * identity.
 */
import type { Settings } from '@/core/document/document';
import type { Reading } from '@/core/document/reading';
import {
  FIRST_READING_ID,
  READING_COLORS,
  READING_NAME_MAX,
  READINGS_MAX,
  type ReadingColor,
} from '@/core/document/terms';
import { withActiveReading, withReadings } from '@/core/document/updaters';
import { SURAHS } from '@/core/quran/surahs';
import { juzOf, PAGE_COUNT, pageOf } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import { surahArabicName } from './surah-rows';

// Readings are bookmarks that move along: one for a khatmah, one for revision. One of them is active.

/** `from`: whether the new reading starts at the beginning of the Quran or at the active reading's place. */
export type ReadingRequest = { id: string; name: string; color: ReadingColor; from: 'start' | 'here' };

export type ReadingRow = {
  id: string;
  name: string;
  color: ReadingColor;
  active: boolean;
  /** Whether a reading plan goes with it. */
  plan: boolean;
  detail: string;
  /**
   * False for a sole reading, in line with `removeReading`, which refuses to remove it.
   */
  removable: boolean;
};

export type ContinueCardView = {
  surah: number;
  ayah: number;
  /**
   * Picks between the wording for beginning and for continuing.
   */
  started: boolean;
  kicker: string;
  name: string;
  arabic: string;
  detail: string;
  pageLine: string;
  percentLine: string;
  /** How much of the mushaf has been read, from 0 to 1. */
  fraction: number;
  color: ReadingColor;
  readings: Pick<ReadingRow, 'id' | 'name' | 'color' | 'active' | 'plan'>[];
  /** Whether there is no room for another reading. */
  full: boolean;
  go: string;
  label: string;
};

/** The stored readings; without any, one at the place that was read last, or at the beginning. */
export function tabReadings({ quran }: Settings, { t }: Pick<I18n, 't'>): readonly Reading[] {
  if (quran.readings.length > 0) return quran.readings;
  const place = quran.resume ?? { surah: 1, ayah: 1 };
  // Made up on each call and not stored. The fixed id keeps it recognisable as the active one
  // between calls.
  return [{ id: FIRST_READING_ID, name: t('qtab.readings.mine'), color: READING_COLORS[0], ...place }];
}

/** The active reading, at the place to continue from. */
export function tabReading(settings: Settings, i18n: Pick<I18n, 't'>): Reading {
  const readings = tabReadings(settings, i18n);
  // An id that matches no reading falls back to the first; `tabReadings` never returns an empty
  // list, so there is one.
  const active = readings.find(({ id }) => id === settings.quran.reading) ?? readings[0];
  // `resume` is spread last so that its surah and ayah replace the stored ones, which may lag
  // behind. When it is null the spread adds nothing and the stored place holds.
  return { ...active, ...settings.quran.resume };
}

/** Whether anything was read yet. */
export const hasStarted = ({ quran }: Settings) => quran.resume !== null || quran.readings.length > 0;

/**
 * Adds a reading and makes it the active one. Returns the same settings when the limit is reached
 * or the id is already in use, including the id of the made-up first reading.
 */
export function addReading(settings: Settings, request: ReadingRequest, i18n: I18n): Settings {
  const readings = tabReadings(settings, i18n);
  if (readings.length >= READINGS_MAX || readings.some(({ id }) => id === request.id)) return settings;
  const active = tabReading(settings, i18n);
  const { id, color } = request;
  // Trimming comes before cutting, and a name of spaces ends up empty and gets a numbered default:
  // with two readings present, the new one is number 3.
  const name =
    request.name.trim().slice(0, READING_NAME_MAX) ||
    i18n.t('qtab.readings.default', { n: i18n.number(readings.length + 1) });
  // `active` already includes `resume`, so "here" means the place reached last and not the one
  // stored earlier.
  const { surah, ayah } = request.from === 'here' ? active : { surah: 1, ayah: 1 };
  // The previous reading keeps its current place.
  const before = readings.map((reading) => (reading.id === active.id ? active : reading));
  // The list is stored first, so that `id` names a stored reading by the time it is activated.
  // `before` must hold the old reading's updated place by then, since activating the new one moves
  // `resume`.
  return withActiveReading(withReadings(settings, [...before, { id, name, color, surah, ayah }]), id);
}

/** Never removes the last one. */
export function removeReading(settings: Settings, id: string): Settings {
  const { readings } = settings.quran;
  const others = readings.filter((reading) => reading.id !== id);
  // No others means the last reading, or nothing stored at all; an unchanged length means that the
  // id is unknown.
  if (others.length === 0 || others.length === readings.length) return settings;
  return withReadings(settings, others);
}

/**
 * Takes the first colour in palette order that no reading uses. Once all are in use, colours
 * repeat from the fallback.
 */
export const freeReadingColor = (readings: readonly Pick<Reading, 'color'>[]): ReadingColor =>
  READING_COLORS.find((color) => readings.every((reading) => reading.color !== color)) ?? 'aqua';

export function readingRows(settings: Settings, i18n: I18n): ReadingRow[] {
  const readings = tabReadings(settings, i18n);
  const active = tabReading(settings, i18n);
  return readings.map((reading) => {
    // The active row shows the merged place, the others their stored one. Using `reading` for all
    // would show an outdated page for the active row.
    const isActive = reading.id === active.id;
    const { surah, ayah } = isActive ? active : reading;
    const page = pageOf(surah, ayah);
    return {
      id: reading.id,
      name: reading.name,
      color: reading.color,
      active: isActive,
      plan: settings.quran.plans.some((plan) => plan.reading === reading.id),
      detail: i18n.t('qtab.readings.row', {
        surah: SURAHS[surah - 1].name,
        ayah: i18n.number(ayah),
        page: i18n.number(page),
        percent: i18n.number(percentAt(page)),
      }),
      removable: readings.length > 1,
    };
  });
}

export function continueCardView(settings: Settings, i18n: I18n): ContinueCardView {
  const { t, number } = i18n;
  const { surah, ayah, color } = tabReading(settings, i18n);
  // Surah numbers start at 1 and the array at 0.
  const { name, arabic, meaning, ayahs } = SURAHS[surah - 1];
  const started = hasStarted(settings);
  const page = pageOf(surah, ayah);
  const kicker = t(started ? 'qtab.continue.kicker' : 'qtab.continue.kicker.begin');
  const detail = t('qtab.continue.ayah', { meaning, ayah: number(ayah), count: number(ayahs) });
  const pageLine = t('qtab.continue.page', {
    page: number(page),
    pages: number(PAGE_COUNT),
    juz: number(juzOf(surah, ayah)),
  });
  const percentLine = t('qtab.continue.through', { percent: number(percentAt(page)) });
  // Passes on just what the card needs, leaving out the detail text and `removable`.
  const readings = readingRows(settings, i18n).map(({ id, name, color, active, plan }) => ({
    id,
    name,
    color,
    active,
    plan,
  }));
  return {
    surah,
    ayah,
    started,
    kicker,
    name,
    arabic: surahArabicName(arabic),
    detail,
    pageLine,
    percentLine,
    fraction: page / PAGE_COUNT,
    color,
    readings,
    full: readings.length >= READINGS_MAX,
    go: t(started ? 'qtab.continue.go' : 'qtab.continue.begin'),
    label: [kicker, name, detail, pageLine, percentLine].join('. '),
  };
}

/**
 * Whole percent by page, not by ayah: page 1 gives 0, page 42 gives 7 and page 604 gives 100.
 */
const percentAt = (page: number) => Math.round((page / PAGE_COUNT) * 100);
