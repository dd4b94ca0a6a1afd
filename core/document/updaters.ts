import { scriptLayers } from '@/core/content/list';
import { civilDateAt } from '@/core/prayer/civil-date';
import { computePrayerContext, type PrayerContext } from '@/core/prayer/context';
import { dayEvents, type PrayerDay } from '@/core/prayer/day';
import { type CalcSettings, FARD, type FardPrayer, type PerPrayer } from '@/core/prayer/terms';
import { DEFAULT_SCRIPT } from '@/core/quran/surahs';
import { type AyahRef, ayahAt, nearestAyah } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import { type Settings, withQuran } from './document';
import { isListedLayer } from './layers';
import { matchingAdhanSound } from './migrate';
import { ownAdvance, type PlanStay, planAdvance, planPeriod, planStay } from './plan';
import { noteKey, noteText, type QuranPlan, type Reading } from './reading';
import { type AdhanSound, FIRST_READING_ID, NOTES_MAX, READING_COLORS, READINGS_MAX } from './terms';

// What several areas read from the settings, or change in them.

type CalcField = 'location' | 'method' | 'school' | 'adjustments' | 'fajrDisplayEnd';

export const toCalcSettings = (settings: Pick<Settings, CalcField>): CalcSettings => ({
  location: settings.location,
  method: settings.method,
  school: settings.school,
  adjustments: settings.adjustments,
  fajrDisplayEnd: settings.fajrDisplayEnd,
  isfarMinutes: 20,
  upcomingMinutes: 30,
});

let latest: { settings: Settings; now: Date; context: PrayerContext } | undefined;

/** The prayers at an instant. Remembers its last result, since many screens ask for the same minute. */
export function prayersAt(now: Date, settings: Settings): PrayerContext {
  if (latest?.now !== now || latest.settings !== settings) {
    latest = { settings, now, context: computePrayerContext(now, toCalcSettings(settings)) };
  }
  return latest.context;
}

/** The prayer day of an instant's date on the phone; null before there is a place, or where it has no times. */
export function planTimesAt(settings: Settings, instant: Date): PrayerDay | null {
  if (!settings.setupComplete) return null;
  try {
    return dayEvents(civilDateAt(instant), toCalcSettings(settings));
  } catch {
    return null;
  }
}

/** How a prayer's notice sounds. Also takes incomplete settings from another device. */
export function adhanSoundOf(
  { adhan }: { adhan?: { sound?: Partial<PerPrayer<AdhanSound>>; silent?: Partial<PerPrayer<boolean>> } },
  prayer: FardPrayer,
): AdhanSound {
  return matchingAdhanSound(adhan?.sound?.[prayer], adhan?.silent?.[prayer] ?? false);
}

export function withAdhanSound(settings: Settings, which: FardPrayer | 'all', sound: AdhanSound): Settings {
  const { adhan } = settings;
  const chosen = which === 'all' ? FARD : [which];
  const each = <Value>(value: Value) => Object.fromEntries(chosen.map((prayer) => [prayer, value]));
  return {
    ...settings,
    adhan: {
      ...adhan,
      sound: { ...adhan.sound, ...each(sound) },
      silent: { ...adhan.silent, ...each(sound !== 'adhan') },
    },
  };
}

export const activeReading = ({ quran }: Settings): Reading | null =>
  quran.readings.find(({ id }) => id === quran.reading) ?? null;

/** The first reading has its id before it is stored. */
export const activeReadingId = ({ quran }: Settings) => quran.reading ?? FIRST_READING_ID;

export function withActiveReading(settings: Settings, id: string): Settings {
  const reading = settings.quran.readings.find((each) => each.id === id);
  return reading ? withQuran(settings, { reading: id, resume: placeOf(reading) }) : settings;
}

export function withReadings(settings: Settings, all: readonly Reading[]): Settings {
  const readings = all.slice(0, READINGS_MAX);
  const active = readings.find(({ id }) => id === settings.quran.reading) ?? readings[0];
  return withQuran(settings, {
    readings,
    reading: active?.id ?? null,
    resume: active ? placeOf(active) : settings.quran.resume,
  });
}

/** Creates the first reading once the user has begun to read, so that they can add more. */
export function withFirstReading(settings: Settings, { t }: Pick<I18n, 't'>): Settings {
  const { readings, resume } = settings.quran;
  if (readings.length > 0 || !resume) return settings;
  const name = t('qtab.readings.mine');
  return withReadings(settings, [{ id: FIRST_READING_ID, name, color: READING_COLORS[0], ...resume }]);
}

/** Choosing a school on any screen also answers the question about asr. */
export const withSchool = (settings: Settings, school: Settings['school']): Settings =>
  settings.school === school && settings.schoolAsked ? settings : { ...settings, school, schoolAsked: true };

/** Moves the active reading to an ayah, and its plans with it. */
export function withActiveReadingMoved(
  settings: Settings,
  inSurah: number,
  atAyah: number,
  instant = new Date(),
): Settings {
  const { surah, ayah } = nearestAyah(inSurah, atAyah);
  const moved = withReadUpTo(settings, { surah, ayah }, instant);
  const { quran } = moved;
  const isHere = (place: { surah: number; ayah: number }) => place.surah === surah && place.ayah === ayah;
  if (quran.resume && isHere(quran.resume) && isHere(activeReading(moved) ?? quran.resume)) return moved;
  return withQuran(moved, {
    resume: { surah, ayah },
    readings: quran.readings.map((each) => (each.id === quran.reading ? { ...each, surah, ayah } : each)),
  });
}

/** Moves a reading that may not be the active one any more, or be gone. */
export function withReadingMoved(settings: Settings, id: string, { surah, ayah }: AyahRef, instant: Date) {
  const { reading, readings } = settings.quran;
  if (!reading || id === reading) return withActiveReadingMoved(settings, surah, ayah, instant);
  if (!readings.some((each) => each.id === id)) return settings;
  const moved = withActiveReadingMoved(withActiveReading(settings, id), surah, ayah, instant);
  return withActiveReading(moved, reading);
}

/** Moves the plan of the active reading, if it has one. */
export function withReadUpTo(settings: Settings, { surah, ayah }: AyahRef, instant: Date): Settings {
  const period = () => planPeriod(instant, planTimesAt(settings, instant));
  return withPlanChange(settings, activeReadingId(settings), (plan) =>
    plan.kind === 'own'
      ? ownAdvance(plan, surah, ayah, period, instant.getTime())
      : planAdvance(plan, surah, ayah).plan,
  );
}

/**
 * Marks as read what `planStay` finds in the plan of the active reading. "Continue" then leads to `stay.place`, or on
 * printed pages to the first ayah after those read: there, `stay.place` may only be where the page begins.
 */
export function withStay(settings: Settings, stay: PlanStay, inPages: boolean, instant: Date): Settings {
  const active = activeReadingId(settings);
  const read = withPlanChange(settings, active, (plan) =>
    plan.kind === 'own' ? plan : planStay(plan, stay),
  );
  if (read === settings) return settings;
  const plan = read.quran.plans.find(({ reading }) => reading === active);
  const { surah, ayah } = ayahAt(inPages && plan ? plan.pos : stay.place);
  return withActiveReadingMoved(read, surah, ayah, instant);
}

export const withPlanChange = (settings: Settings, reading: string, change: (plan: QuranPlan) => QuranPlan) =>
  withEachPlan(settings, (plan) => (plan.reading === reading ? change(plan) : plan));

export function withEachPlan(settings: Settings, change: (plan: QuranPlan) => QuranPlan): Settings {
  const { plans } = settings.quran;
  const changed = plans.map(change);
  return changed.some((plan, i) => plan !== plans[i]) ? withQuran(settings, { plans: changed }) : settings;
}

/**
 * An empty text removes the note. Returns the same object if there is no room for another note, and a new one in every
 * other case.
 */
export function withNote(settings: Settings, surah: number, ayah: number, text: string): Settings {
  const key = noteKey(surah, ayah);
  const { [key]: previous, ...others } = settings.quran.notes;
  const note = noteText(text);
  if (!note) return withQuran(settings, { notes: others });
  if (previous === undefined && Object.keys(others).length >= NOTES_MAX) return settings;
  return withQuran(settings, { notes: { ...settings.quran.notes, [key]: note } });
}

/** Whether to ask which script the user reads: they are new, or left the question unanswered. */
export function needsScriptQuestion({ quran }: Settings): boolean {
  if (quran.scriptAsked || quran.script !== DEFAULT_SCRIPT || quran.scriptQuestion === 'later') return false;
  const isNew = !quran.resume && !quran.heard && quran.readings.length === 0;
  return quran.scriptQuestion === 'shown' || isNew;
}

export const withScriptShown = (settings: Settings): Settings =>
  settings.quran.scriptQuestion === 'unseen' ? withQuran(settings, { scriptQuestion: 'shown' }) : settings;

export const withScriptLater = (settings: Settings): Settings =>
  withQuran(settings, { scriptQuestion: 'later' });

export const withScriptAnswer = (settings: Settings, id: string): Settings =>
  withQuran(settings, {
    script: scriptLayers().some((script) => script.id === id) ? id : settings.quran.script,
    scriptAsked: true,
  });

export function withTranslation(settings: Settings, id: string): Settings {
  const { translation, lastTranslation } = settings.quran;
  if (id !== 'off' && !isListedLayer(id, 'translation')) return settings;
  const last = [id, translation].find((each) => each !== 'off') ?? lastTranslation;
  return id === translation && last === lastTranslation
    ? settings
    : withQuran(settings, { translation: id, lastTranslation: last });
}

/** Chooses a translation, but leaves translations off if they are. */
export function withChosenTranslation(settings: Settings, id: string): Settings {
  const chosen = withTranslation(settings, id);
  return chosen === settings || settings.quran.translation !== 'off'
    ? chosen
    : withTranslation(chosen, 'off');
}

const placeOf = ({ surah, ayah }: Reading) => ({ surah, ayah });
