import { useState } from 'react';
import type { PlaylistPart } from '@/core/document/reading';
import { surahName } from '@/core/player/texts';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { ListRow } from '@/src/ui/ListRow';
import { Sheet } from '@/src/ui/Sheet';
import { addPart } from './add-part';

type Props = {
  /** The part to add; null closes the sheet. */
  part: PlaylistPart | null;
  onClose: () => void;
  onSaid: (text: string) => void;
};

/** Asks to which of the user's playlists to add a part. */
export function ChoosePlaylistSheet({ part, onClose, onSaid }: Props) {
  const i18n = useI18n();
  const { t, count } = i18n;
  const lists = settings.use(({ quran }) => quran.playlists);
  const [last, setLast] = useState(part);
  if (part && part !== last) setLast(part);
  const shown = part ?? last;
  if (!shown) return null;
  return (
    <Sheet
      open={part !== null}
      onClose={onClose}
      title={t('player.list.choose.title', { surah: surahName(shown.surah) })}
      subtitle={t('player.list.choose.sub')}
    >
      {lists.map((list) => (
        <ListRow
          key={list.id}
          mark={{ icon: 'lines' }}
          title={list.name}
          detail={count('part', list.items.length)}
          end={t('player.list.add')}
          onPress={() => {
            onClose();
            onSaid(addPart(list, shown, i18n).message);
          }}
        />
      ))}
    </Sheet>
  );
}
