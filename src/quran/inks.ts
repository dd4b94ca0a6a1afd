import type { ReadingColor } from '@/core/document/terms';
import type { TajweedGroup } from '@/core/quran/tajweed';

/** The colours of the reading views. */
export const ink = {
  paper: '#06141e',
  /** Behind the chosen ayah, the playing one, and the one whose sheet is open. */
  bed: 'rgb(6, 24, 35)',
  bedHeard: 'rgba(6, 24, 35, 0.92)',
  sel: 'rgba(245, 194, 124, 0.2)',
  /** A surah's name inside its band. */
  band: '#ffe2b2',
  bar: 'rgba(4, 15, 23, 0.96)',
  barSolid: '#040f17',
  field: 'rgba(11, 36, 51, 0.8)',
  card: 'rgba(11, 36, 51, 0.7)',
  rule: 'rgba(246, 236, 216, 0.1)',
} as const;

export const TAJWEED_COLORS: Record<TajweedGroup, string> = {
  silent: '#8a94a0',
  madd2: '#afcde9',
  madd246: '#2f98f5',
  madd45: '#717fee',
  madd6: '#bd8cfa',
  qalqalah: '#ff6b6b',
  ikhfa: '#ff86e4',
  iqlab: '#3cb3dc',
  idgham: '#4fd39b',
  ghunnah: '#ffa24f',
};

/** The colours of the named readings. */
export const READING_INK: Record<ReadingColor, string> = {
  gold: '#f5c27c',
  aqua: '#6fe0ef',
  green: '#86d1a4',
  rose: '#f29bb0',
};
