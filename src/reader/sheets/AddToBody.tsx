import { StyleSheet, View } from 'react-native';
import { surahName } from '@/core/player/texts';
import { SURAHS } from '@/core/quran/surahs';
import type { Portion } from '@/core/quran/units';
import type { Reader } from '@/core/reader/reader';
import { addPart } from '@/src/player/playlists/add-part';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { PlaceRow } from './parts';

/** Adds an ayah, or its whole surah, to one of the user's playlists. */
export function AddToBody({ part, onOpen }: { part: Portion; onOpen: Reader['open'] }) {
  const i18n = useI18n();
  const { t, count } = i18n;
  const lists = settings.use(({ quran }) => quran.playlists);
  const { surah } = part;
  const whole = { surah, from: 1, to: SURAHS[surah - 1].ayahs };
  const several = lists.length > 1;

  const add = (list: { id: string; name: string }, what: Portion) => {
    const { added, message } = addPart(list, what, i18n);
    if (added) onOpen(null);
    toast(message);
  };
  const addWhole = () => {
    if (lists.length === 1) add(lists[0], whole);
    else onOpen({ kind: several ? 'chooseList' : 'newList', ...whole });
  };
  return (
    <View>
      {lists.map((list) => (
        <PlaceRow
          key={list.id}
          icon="list"
          title={list.name}
          detail={count('part', list.items.length)}
          end={t('reader.addTo.add')}
          onPress={() => add(list, part)}
        />
      ))}
      <PlaceRow
        icon="book"
        title={t('reader.addTo.surah')}
        detail={t(several ? 'glue.reader.addTo.surah.ask' : 'reader.addTo.surah.sub', {
          surah: surahName(surah),
        })}
        end={t('reader.addTo.add')}
        onPress={addWhole}
      />
      <Button
        outlined
        label={t('reader.addTo.new')}
        onPress={() => onOpen({ kind: 'newList', ...part })}
        style={styles.new}
      />
    </View>
  );
}

const styles = StyleSheet.create({ new: { marginTop: 18 } });
