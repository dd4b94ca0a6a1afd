import * as v from 'valibot';
import type { Settings } from '@/core/document/document';
import { settingsField, subfield } from '@/core/document/settings-fields';
import type { VoiceMode } from '@/core/document/terms';

// The phone and the car both recite, and each remembers where it was. What was heard last counts for both.

const instant = v.pipe(v.number(), v.finite(), v.gtValue(0));

const ayahPlace = {
  surah: v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(114)),
  ayah: v.pipe(v.number(), v.integer(), v.minValue(1)),
};
const carPlace = v.object({
  ...ayahPlace,
  at: instant,
  /** The list that it was heard in. */
  playlist: v.fallback(v.optional(v.pipe(v.string(), v.regex(/^[\w-]{1,40}$/))), undefined),
});
const carVoice = v.object({ voice: v.picklist(['recitation', 'translation', 'both']), at: instant });

/** An ayah that was heard, and when. */
export type CarPlace = v.InferOutput<typeof carPlace>;
/** The voice that was chosen in the car, and when. */
export type CarVoice = v.InferOutput<typeof carVoice>;

export const parseCarPlace = (value: unknown): CarPlace | null => parseWith(carPlace, value);
export const parseCarVoice = (value: unknown): CarVoice | null => parseWith(carVoice, value);

function parseWith<Value>(schema: v.GenericSchema<unknown, Value>, value: unknown): Value | null {
  try {
    return v.parse(schema, typeof value === 'string' ? JSON.parse(value) : value);
  } catch {
    return null;
  }
}

type LastHeard = Settings['quran']['heard'];
export const heardStamp = v.object({ ...ayahPlace, at: v.number() });
/** The phone's place, and when it got there; 0 if unknown. */
export type HeardStamp = v.InferOutput<typeof heardStamp>;

export const isStampOf = (stamp: HeardStamp | null, heard: LastHeard): stamp is HeardStamp =>
  stamp !== null && heard !== null && stamp.surah === heard.surah && stamp.ayah === heard.ayah;

/**
 * Returns the stamp of the phone's place. Keeps the old one while the place is the same, unless `renew` says that the
 * phone has started to recite there again.
 */
export function stampHeard(
  heard: LastHeard,
  kept: HeardStamp | null,
  at: number,
  renew = false,
): HeardStamp | null {
  if (!heard) return null;
  if (isStampOf(kept, heard) && !(renew && at > kept.at)) return kept;
  return { surah: heard.surah, ayah: heard.ayah, at };
}

/** Takes the car's place into the settings, unless the phone's own is later. */
export function withCarPlace(settings: Settings, place: CarPlace, stamp: HeardStamp | null): Settings {
  const { heard } = settings.quran;
  if (isStampOf(stamp, heard) && stamp.at > place.at) return settings;
  const { surah, ayah, playlist = null } = place;
  if (heard?.surah === surah && heard.ayah === ayah && heard.playlist === playlist) return settings;
  return { ...settings, quran: { ...settings.quran, heard: { surah, ayah, playlist } } };
}

export const withVoice = (settings: Settings, voice: VoiceMode): Settings =>
  subfield(subfield(settingsField('quran'), 'player'), 'voice').set(settings, voice);
