import type { Settings } from '@/core/document/document';
import { type AsrChoice, asrChoiceOf, schoolForChoice } from '@/core/prayer/asr';
import { addDays, zoneMinutesAt } from '@/core/prayer/civil-date';
import { tryCalculate } from '@/core/prayer/day';
import { type FardPrayer, METHODS, type Method, type School } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';
import { masjidDateAt, masjidPrayers } from './day';
import { listedAdhanOn, masjidZone } from './in-force';

/** Settings by which the user's own times would come closer to those that their masjid lists. */
export type SettingsOffer = { method: Method | null; asr: AsrChoice | null; school: School | null };

const DAYS_COMPARED = 7;
const SAMPLES_MIN = 3;
/** In minutes: how much closer an offer must bring the times, and how far off they may still be. */
const GAIN_MIN = 3;
const ERROR_MAX = 6;

export function masjidSettingsOffer(settings: Settings, now: Date): SettingsOffer | null {
  if (!settings.masjid.listedAdhan) return null;
  const { method, school } = settings;
  const error = (by: Method, and: School, prayers: readonly FardPrayer[]) =>
    meanError(settings, now, by, and, prayers);
  const better = (now: number | null, then: number | null) =>
    now !== null && then !== null && now - then >= GAIN_MIN && then <= ERROR_MAX;

  const night = ['fajr', 'isha'] as const;
  const errors = METHODS.map((id) => ({ id, error: error(id, school, night) }));
  const [best] = errors.sort((a, b) => (a.error ?? Infinity) - (b.error ?? Infinity));
  const offered = better(error(method, school, night), best.error) ? best.id : null;

  const other = asrChoiceOf(school) === 'hanafi' ? 'standard' : 'hanafi';
  const otherSchool = schoolForChoice(school, other);
  const by = offered ?? method;
  const asr = better(error(by, school, ['asr']), error(by, otherSchool, ['asr'])) ? other : null;
  return offered || asr ? { method: offered, asr, school: asr && otherSchool } : null;
}

/** How many minutes the calculated times lie from the listed ones. Null if too few are listed to tell. */
function meanError(
  settings: Settings,
  now: Date,
  method: Method,
  school: School,
  prayers: readonly FardPrayer[],
): number | null {
  const zone = masjidZone(settings);
  const errors: number[] = [];
  for (let ahead = 0; ahead < DAYS_COMPARED; ahead += 1) {
    const date = addDays(masjidDateAt(now, settings), ahead);
    const times = tryCalculate(() => masjidPrayers(date, { ...settings, method, school }));
    if (!times) return null;
    for (const prayer of prayers) {
      const listed = listedAdhanOn(settings.masjid, prayer, date);
      if (listed !== null) errors.push(minutesBetween(listed, zoneMinutesAt(times[prayer], zone)));
    }
  }
  return errors.length < SAMPLES_MIN ? null : errors.reduce((sum, each) => sum + each, 0) / errors.length;
}

/** Minutes between two times of day, also across midnight: in northern summers isha can come after it. */
const minutesBetween = (a: number, b: number) => Math.min(Math.abs(a - b), 24 * 60 - Math.abs(a - b));

export function masjidSettingsOfferText({ method, asr }: SettingsOffer, { t }: I18n): string {
  const values = {
    method: method ? t(`home.calc.method.${method}`) : '',
    asr: asr ? t(`home.calc.school.${asr}`) : '',
  };
  if (method && asr) return t('mtab.offer.both', values);
  return t(method ? 'mtab.offer.method' : 'mtab.offer.asr', values);
}

export const withSettingsOffer = (settings: Settings, { method, school }: SettingsOffer): Settings => ({
  ...settings,
  method: method ?? settings.method,
  school: school ?? settings.school,
});
