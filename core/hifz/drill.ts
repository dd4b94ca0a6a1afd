import type { HifzSettings } from '@/core/document/document';
import { ayahsOf } from '@/core/player/range';
import type { Portion } from '@/core/quran/units';
import type { HifzParams } from './route';

/** Chosen ayahs to learn, out of an address: those of `list`, or all from `from` to `to`. */
export type Drill = Portion & { ayahs: number[]; chosen: boolean };

/** Learned first where an address names no surah. */
const AL_MULK = 67;

export function parseDrill({ surah, from, to, list }: HifzParams & { list?: string }): Drill {
  const n = within(surah, AL_MULK, 1, 114);
  const count = ayahsOf(n);
  const first = within(from, 1, 1, count);
  const last = within(to, first, first, count);
  const named = (list ?? '').split(',').map((piece) => Number.parseInt(piece, 10));
  const ayahs = [...new Set(named.filter((ayah) => ayah >= first && ayah <= last))].sort((a, b) => a - b);
  const all = Array.from({ length: last - first + 1 }, (_, at) => first + at);
  return {
    surah: n,
    from: first,
    to: last,
    ayahs: ayahs.length > 0 ? ayahs : all,
    chosen: list !== undefined,
  };
}

/** Within a surah one only gets further. */
export function withLearnedUpTo(hifz: HifzSettings, { surah, to, chosen }: Drill): HifzSettings {
  const before = hifz.learnedUpTo;
  if (chosen || (before?.surah === surah && before.ayah >= to)) return hifz;
  return { ...hifz, learnedUpTo: { surah, ayah: to } };
}

function within(text: string | undefined, missing: number, min: number, max: number): number {
  return Math.min(Math.max(Number.parseInt(text ?? '', 10) || missing, min), max);
}
