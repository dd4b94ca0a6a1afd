import { QuranText, type TextLayerFile } from './text';
import { AYAH_COUNT, ayahAt } from './units';

/** For tests: Quran texts that come with the app, loaded at once. */
export function bundledText(...ids: string[]): QuranText {
  const text = new QuranText((id, answer) =>
    answer(require(`../../data/built/layers/${id}.json`) as TextLayerFile),
  );
  text.ensure(ids);
  return text;
}

export const EVERY_AYAH = Array.from({ length: AYAH_COUNT }, (_, index) => ayahAt(index));
