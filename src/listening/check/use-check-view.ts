import { checkView } from '@/core/listening/check-view';
import { HIFZ_LADDERS } from '@/core/listening/prompt-policy';
import { useHasAudio } from '@/src/player/quran';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import type { Check } from './use-check';

/** The view of a check. `talqin`: whether missing words are played, "waiting" until the surah is on the phone. */
export function useCheckView({ engine, range, runner }: Check) {
  const i18n = useI18n();
  const { hint, talqin: wanted } = settings.use(({ hifz }) => hifz);
  const hasAudio = useHasAudio(range.surah);
  const talqin: 'off' | 'on' | 'waiting' = !wanted ? 'off' : hasAudio ? 'on' : 'waiting';
  const view = engine.use((state) => {
    const report = runner.reportSoFar();
    const facts = { state, range, report, ladder: HIFZ_LADDERS[hint], talqin: talqin === 'on' };
    return checkView(facts, quranText, i18n);
  });
  return { view, talqin };
}
