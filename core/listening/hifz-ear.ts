import type { TasmiReport } from '@/core/hifz/report';
import type { QuranText } from '@/core/quran/text';
import type { HifzEar } from '@/core/tv/messages';
import { currentAyah, slipWords } from './check-view';
import { shownWords } from './free-view';
import type { ListenerState } from './listener-state';

/** What a TV shows during a recitation. `report`: how it went so far. */
export function liveHifzEar(state: ListenerState, report: TasmiReport, text: QuranText): HifzEar {
  const { surah } = report.range;
  const { ayah, words, heard } = currentAyah(state, report.range, text);
  const before = report.ayahs.find((each) => each.ayah === ayah - 1);
  const last = before &&
    before.mark !== 'unheard' && {
      ayah: before.ayah,
      mark: before.mark,
      words: slipWords(before, shownWords(text, surah, before.ayah)),
    };
  return {
    ...sums(report),
    ayah,
    last: last || null,
    heard,
    total: words.length,
    seconds: state.elapsedSeconds,
  };
}

export const finalHifzEar = (report: TasmiReport): HifzEar => ({
  ...sums(report),
  ayah: report.range.to,
  last: null,
  heard: 0,
  total: 0,
  seconds: report.seconds,
  ended: true,
});

const sums = ({ range: { surah, from, to }, clean, prompted, corrected }: TasmiReport) => ({
  surah,
  from,
  to,
  clean,
  prompted,
  corrected,
});
