import * as v from 'valibot';
import type { Settings } from '@/core/document/document';
import { integerBetween, optional } from '@/core/document/fields';
import type { TasmiMark } from '@/core/hifz/report';
import { isRecord } from '@/core/json';
import { DAY_MS, MINUTE_MS } from '@/core/numbers';
import type { TextKey } from '@/core/text/en';

// The messages between a phone and a paired TV.

export type RemoteMessage =
  | { type: 'hello' }
  | { type: 'state'; state: TvState }
  | { type: 'result'; to: string; ok: boolean; error?: string }
  | { type: 'patch'; base: string; settings: Settings }
  | { type: 'quran'; action: 'open'; surah: number; ayah: number }
  | { type: 'quran'; action: 'prevSurah' | 'prevAyah' | 'toggle' | 'nextAyah' | 'nextSurah' | 'stop' }
  | { type: 'adhan'; action: 'stop' | 'test' }
  | { type: 'screen'; screen: 'home' | 'prayers' | 'quran' }
  | { type: 'hifz'; ear: HifzEar | null };

/** The progress of a recitation check on the phone, for a TV to show. */
export type HifzEar = {
  surah: number;
  from: number;
  to: number;
  /** The ayah being recited. */
  ayah: number;
  /** The ayah before it, with the words that were wrong. */
  last: { ayah: number; mark: Exclude<TasmiMark, 'unheard'>; words: string } | null;
  clean: number;
  prompted: number;
  corrected: number;
  /** Words of the ayah that were heard, out of `total`. */
  heard: number;
  total: number;
  seconds: number;
  ended?: true;
};

/** The state that a TV sends. Older TVs leave fields out; a field of the wrong type counts as left out. */
export const tvStateSchema = v.object({
  /** As the TV stores them: another version may have fewer fields, or more. */
  settings: v.custom<Settings>(isRecord),
  revision: v.string(),
  net: optional(v.object({ ip: v.string() })),
  capabilities: optional(v.custom<readonly string[]>(Array.isArray)),
  quran: optional(v.object({ playing: v.boolean(), surah: integerBetween(1, 114), ayah: v.number() })),
  adhan: optional(v.nullable(v.object({ prayer: v.string() }))),
  visible: optional(v.boolean()),
  version: optional(v.string()),
  name: optional(v.string()),
  screen: optional(v.string()),
});
export type TvState = v.InferOutput<typeof tvStateSchema>;

const TV_CAPABILITIES = [
  'patch',
  'quran',
  'screen',
  'adhan-stop',
  'hifz-ear',
  'art-mode',
  'screensaver',
  'adhan-test',
  'mailbox-results',
  'catalog',
] as const;
type TvCapability = (typeof TV_CAPABILITIES)[number];

/** The capabilities of a TV that doesn't list them. */
const LEGACY_TV_CAPABILITIES = TV_CAPABILITIES.slice(0, 4);

export function tvCapabilities(state: TvState | null): readonly TvCapability[] {
  if (!state) return [];
  const { capabilities } = state;
  return Array.isArray(capabilities)
    ? TV_CAPABILITIES.filter((name) => capabilities.includes(name))
    : LEGACY_TV_CAPABILITIES;
}

/** Makes the list that a TV sends in its state. */
export function tvCapabilitiesOf(tv: {
  hifzEar?: boolean;
  art?: 'art-mode' | 'screensaver';
  adhanTest?: boolean;
  mailboxResults?: boolean;
  catalog?: boolean;
}): readonly TvCapability[] {
  const able: Partial<Record<TvCapability, boolean>> = {
    'hifz-ear': tv.hifzEar,
    'art-mode': tv.art === 'art-mode',
    screensaver: tv.art === 'screensaver',
    'adhan-test': tv.adhanTest,
    'mailbox-results': tv.mailboxResults,
    catalog: tv.catalog,
  };
  return TV_CAPABILITIES.filter((name) => LEGACY_TV_CAPABILITIES.includes(name) || able[name]);
}

export const tvCan = (state: TvState | null, ability: TvCapability) =>
  tvCapabilities(state).includes(ability);

export const tvTakesCommand = (state: TvState | null, message: RemoteMessage) =>
  message.type !== 'adhan' || message.action !== 'test' || tvCan(state, 'adhan-test');

/** Whether a message may wait until the TV is on: settings changes may, commands are meant for now. */
export const commandWaits = ({ type }: Pick<RemoteMessage, 'type'>) => type === 'patch';

/** A command that comes later than this would surprise the user. */
export const COMMAND_TTL_MS = 2 * MINUTE_MS;
export const mailboxTtl = (message: Pick<RemoteMessage, 'type'>) =>
  commandWaits(message) ? DAY_MS : COMMAND_TTL_MS;

const SEND_ERROR_KEYS: Readonly<Record<string, TextKey>> = {
  stale: 'tvs.failed.stale',
  refused: 'tvs.failed.refused',
  offline: 'tvs.failed.offline',
  invalid: 'tvs.failed.invalid',
  unknown: 'tvs.failed.unknown',
  closed: 'tvs.failed.closed',
  timeout: 'tvs.failed.closed',
  'no-state': 'tvs.failed.noState',
  'unknown-tv': 'tvs.failed.noState',
  'unknown-pairing': 'tvs.failed.forgotten',
  'not-found': 'tvs.failed.notPaired',
  signature: 'tvs.failed.notPaired',
  forgotten: 'tvs.failed.notPaired',
  time: 'tvs.failed.clock',
  'too-large': 'tvs.failed.tooLarge',
  'tv-off': 'tvs.failed.tvOff',
};

export const sendErrorKey = (code?: string | null): TextKey =>
  (code && Object.hasOwn(SEND_ERROR_KEYS, code) && SEND_ERROR_KEYS[code]) || 'tvs.failed.other';
