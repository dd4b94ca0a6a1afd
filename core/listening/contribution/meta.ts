import * as v from 'valibot';
import { instant } from '@/core/document/fields';

export const MICS = ['built-in', 'earbuds', 'external'] as const;
export const ROOMS = ['quiet', 'echoing', 'outdoors'] as const;
export const VOICES = ['man', 'woman'] as const;
export const YEARS = ['<1', '1-3', '3-10', '10+'] as const;

const one = <const Options extends readonly string[]>(options: Options) =>
  v.optional(v.fallback(v.optional(v.picklist(options)), undefined));

export const inviteSchema = v.object({
  code: v.string(),
  contributorId: v.string(),
  expiresAt: instant,
  acceptedAt: instant,
});
export type ContributorInvite = v.InferOutput<typeof inviteSchema>;

/** Optional facts about the reciter and the recording. */
export const aboutSchema = v.object({
  mic: v.fallback(v.picklist([...MICS, 'unknown']), 'unknown'),
  room: one(ROOMS),
  voice: one(VOICES),
  yearsMemorising: one(YEARS),
  arabicNative: v.optional(v.fallback(v.optional(v.literal(true)), undefined)),
});
export type ContributionAbout = v.InferOutput<typeof aboutSchema>;

const metaSchema = v.object({
  id: v.pipe(v.string(), v.regex(/^[\da-f]{12}$/)),
  contributorId: v.string(),
  createdAt: v.string(),
  consent: v.object({
    version: v.string(),
    acceptedAt: v.string(),
    adult: v.literal(true),
    ownVoice: v.literal(true),
    scope: v.literal('train'),
  }),
  range: v.object({ surah: v.number(), from: v.number(), to: v.number(), textLayer: v.string() }),
  app: v.object({ version: v.string(), modelPack: v.string() }),
  device: v.object({ model: v.string(), os: v.string() }),
  about: aboutSchema,
  audio: v.object({
    file: v.literal('audio.wav'),
    sampleRate: v.number(),
    channels: v.literal(1),
    bits: v.literal(16),
    seconds: v.number(),
  }),
  events: v.object({ file: v.literal('events.jsonl'), count: v.number() }),
  marks: v.array(v.number()),
  sent: v.optional(v.object({ at: v.string(), receipt: v.string(), bytes: v.number() })),
  deletedOnServer: v.optional(v.object({ at: v.string() })),
});
export type ContributionMeta = v.InferOutput<typeof metaSchema>;

export function readMeta(text: string | null): ContributionMeta | null {
  const read = v.safeParse(v.pipe(v.string(), v.parseJson(), metaSchema), text);
  return read.success ? read.output : null;
}
