import { quranPacks } from '@/core/content/list';
import { SURAHS } from '@/core/quran/surahs';
import { quran } from '@/src/player/quran';
import { openReader } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { ContinueCard } from './ContinueCard';

/**
 * The ayah to go on with: the one that the player is at, else the last one read. Null if there is none, and if reading
 * follows a plan, which has its own row on the deck.
 */
export function useContinuePlace(isPlanned: boolean): { surah: number; ayah: number } | null {
  const resume = settings.use((all) => all.quran.resume);
  const heard = quran.use(({ player: { status, surah, ayah } }) =>
    status === 'playing' || status === 'paused' ? { surah, ayah: Math.max(1, ayah) } : null,
  );
  return heard ?? (isPlanned ? null : resume);
}

export function ContinueRow({ surah, ayah }: { surah: number; ayah: number }) {
  const { t, number } = useI18n();
  const { name, ayahs } = SURAHS[surah - 1];
  const { status, voice } = quran.use(({ player, pack }) => ({
    status: player.status,
    voice: quranPacks().find(({ id }) => id === pack)?.voice ?? '',
  }));
  const playing = status === 'playing';
  const place = { n: String(surah), ayah: String(ayah) };
  return (
    <ContinueCard
      label={t('home.deck.continue')}
      title={name}
      surah={surah}
      detail={t('home.deck.continueAt', { ayah: number(ayah), count: number(ayahs), voice })}
      progress={ayah / ayahs}
      playing={playing}
      playLabel={t(playing ? 'home.deck.pause' : 'home.deck.play')}
      onPress={() => openReader(place)}
      onPlay={() => (playing || status === 'paused' ? quran.toggle() : openReader({ ...place, play: '1' }))}
    />
  );
}
