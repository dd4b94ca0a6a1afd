import * as v from 'valibot';
import { isRecord, parseJson } from '@/core/json';
import { idText } from './envelope';
import type { CatalogContent, CatalogLayer, CatalogPack } from './merge';
import { isContentId } from './terms';

/** The signed part of a catalog. */
export type CatalogPayload = CatalogContent & {
  format: 1;
  /** Must never decrease: an older catalog could restore withdrawn content. */
  serial: number;
  issued: string;
  /** The channel it was signed for. Older catalogs lack it. */
  channel?: string;
};

type PayloadRefusal = 'shape' | 'format';

/** Larger data files are never downloaded. */
const CATALOG_DATA_MAX_BYTES = 8 * 1024 * 1024;

const filled = v.pipe(v.string(), v.nonEmpty());
const formed = (form: RegExp) => v.pipe(v.string(), v.regex(form));
const whole = (least = 0) => v.pipe(v.number(), v.integer(), v.minValue(least));

const contentId = v.pipe(idText, v.check(isContentId));
const language = formed(/^[a-z]{2,3}(-[a-z0-9]{2,8})*$/i);
const fileName = formed(/^[\w-][\w.-]*$/);
const sha256 = formed(/^[0-9a-f]{64}$/);

const dataFile = v.object({
  path: v.pipe(formed(/^[\w-][\w.-]*(\/[\w-][\w.-]*)*$/), v.excludes('..')),
  bytes: v.pipe(whole(), v.maxValue(CATALOG_DATA_MAX_BYTES)),
  sha256,
});

const terms = {
  needs: v.optional(v.array(formed(/^[a-z0-9][a-z0-9._-]*$/))),
  minApp: v.optional(v.object({ phone: v.optional(whole()), tv: v.optional(whole()) })),
  state: v.optional(v.picklist(['live', 'withdrawn'])),
};

const pack = v.object({
  id: contentId,
  kind: v.picklist(['recitation', 'translation']),
  voice: filled,
  arabicVoice: v.optional(filled),
  language,
  files: formed(/^[\w-]*\{n\}[\w.-]*$/),
  bitrateKbps: v.pipe(v.number(), v.finite(), v.gtValue(0)),
  credit: filled,
  source: filled,
  bundled: v.array(v.pipe(whole(1), v.maxValue(114))),
  location: v.picklist(['bundled', 'download']),
  version: whole(1),
  downloadBytes: whole(),
  leadMs: v.pipe(v.number(), v.finite(), v.minValue(0)),
  translation: v.optional(idText),
  preludes: v.optional(v.object({ istiadhah: v.optional(fileName), basmala: v.optional(fileName) })),
  ...terms,
  data: v.optional(v.object({ cues: v.optional(dataFile), words: v.optional(dataFile) })),
}) satisfies v.GenericSchema<unknown, CatalogPack>;

const layer = v.object({
  id: contentId,
  kind: v.picklist(['arabic', 'transliteration', 'translation']),
  language,
  dir: v.picklist(['ltr', 'rtl']),
  name: filled,
  font: v.optional(idText),
  ownMarks: v.optional(v.boolean()),
  source: v.object({ name: filled, licence: filled, via: filled, url: formed(/^https:\/\/\S+$/), sha256 }),
  bytes: whole(),
  ...terms,
  data: v.optional(v.object({ text: v.optional(dataFile) })),
}) satisfies v.GenericSchema<unknown, CatalogLayer>;

const outline = v.object({
  serial: whole(),
  issued: filled,
  channel: v.optional(v.string()),
  packs: v.array(v.unknown()),
  layers: v.array(v.unknown()),
});

/** Drops entries that this build can't read. Refuses the whole payload only if its outer form is wrong. */
export function readPayload(text: string): CatalogPayload | PayloadRefusal {
  const value = parseJson(text);
  if (!isRecord(value)) return 'shape';
  if (!v.is(v.object({ format: v.literal(1) }), value)) return 'format';
  const read = v.safeParse(outline, value);
  if (!read.success) return 'shape';

  const packs = entries(read.output.packs, pack);
  const layers = entries(read.output.layers, layer);
  return {
    ...read.output,
    format: 1,
    packs: packs.kept,
    layers: layers.kept,
    gone: { packs: packs.gone, layers: layers.gone },
  };
}

export type CatalogRefusal = 'signature' | PayloadRefusal | 'serial';

/** Reads a payload if its signature is valid and its serial isn't older than `leastSerial`. */
export function acceptCatalog(
  payload: string,
  verified: boolean,
  leastSerial = 0,
): { catalog: CatalogPayload } | { refused: CatalogRefusal } {
  if (!verified) return { refused: 'signature' };
  const catalog = readPayload(payload);
  if (typeof catalog === 'string') return { refused: catalog };
  return catalog.serial < leastSerial ? { refused: 'serial' } : { catalog };
}

/** Keeps the first readable entry of each id. An unreadable entry can still withdraw content. */
function entries<Entry extends { id: string }>(
  list: readonly unknown[],
  form: v.GenericSchema<unknown, Entry>,
) {
  const kept = new Map<string, Entry>();
  const gone = new Set<string>();
  for (const value of list) {
    const read = v.safeParse(form, value);
    if (read.success && !kept.has(read.output.id)) kept.set(read.output.id, read.output);
    else if (v.is(withdrawal, value)) gone.add(value.id);
  }
  return { kept: [...kept.values()], gone: [...gone] };
}

const withdrawal = v.object({ id: contentId, state: v.literal('withdrawn') });
