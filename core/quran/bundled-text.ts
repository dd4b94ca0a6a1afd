import { QuranText, type TextLayerFile } from './text';
import { AYAH_COUNT, ayahAt } from './units';

/** The texts that the app carries, for tests: each is there as soon as it is asked for. */
export function bundledText(...ids: string[]): QuranText {
  const text = new QuranText((id, answer) =>
    answer(require(`../../data/built/layers/${id}.json`) as TextLayerFile),
  );
  text.ensure(ids);
  return text;
}

export const EVERY_AYAH = Array.from({ length: AYAH_COUNT }, (_, index) => ayahAt(index));
