import { reciterPack, translationVoice } from '@/core/content/list';
import type { QuranPack } from '@/core/content/terms';
import type { Settings } from '@/core/document/document';
import type { VoiceMode } from '@/core/document/terms';

/** Who is heard. */
type Speakers = {
  voice: VoiceMode;
  /** The chosen reciter, who says what is said before a surah whoever speaks then. */
  reciter: QuranPack;
  /** The voice that speaks. */
  pack: QuranPack;
  /** The voice that says each ayah again. */
  second: QuranPack | null;
  /** The same for the same voices. */
  key: string;
};

/** `own` is the voice of a playlist, where that isn't the settings'. Without a translation only the reciter speaks. */
export function speakersOf({ reciter: id, player }: Settings['quran'], own: VoiceMode | null): Speakers {
  const voice = own ?? player.voice;
  const reciter = reciterPack(id);
  const pack = (voice === 'translation' && translationVoice()) || reciter;
  const second = voice === 'both' ? translationVoice() : null;
  return { voice, reciter, pack, second, key: [voice, pack.id, second?.id ?? ''].join(':') };
}
