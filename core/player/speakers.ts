import { reciterPack, translationVoice } from '@/core/content/list';
import type { QuranPack } from '@/core/content/terms';
import type { Settings } from '@/core/document/document';
import type { VoiceMode } from '@/core/document/terms';

/** The voices of a recitation. */
type Speakers = {
  voice: VoiceMode;
  /** The chosen reciter, who also says what comes before a surah, in front of any voice. */
  reciter: QuranPack;
  /** The voice that says each ayah. */
  pack: QuranPack;
  /** The voice that translates each ayah after it. */
  translation: QuranPack | null;
  /** Equal for equal voices. */
  key: string;
};

/** `playlistVoice` replaces the settings' voice. If there is no translation, only the reciter speaks. */
export function speakersOf(
  { reciter: id, player }: Settings['quran'],
  playlistVoice: VoiceMode | null,
): Speakers {
  const voice = playlistVoice ?? player.voice;
  const reciter = reciterPack(id);
  const pack = (voice === 'translation' && translationVoice()) || reciter;
  const translation = voice === 'both' ? translationVoice() : null;
  return { voice, reciter, pack, translation, key: [voice, pack.id, translation?.id ?? ''].join(':') };
}
