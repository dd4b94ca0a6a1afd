import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { surahName } from '@/core/player/texts';
import { juzStart, pageStart } from '@/core/quran/pages';
import { type AyahRef, JUZ_COUNT, juzOf, pageOf } from '@/core/quran/units';
import { goToRows, typedPage } from '@/core/reader/go-to';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { Button } from '@/src/ui/controls/Button';
import { SearchField } from '@/src/ui/controls/SearchField';
import { TextField } from '@/src/ui/controls/TextField';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { useLayout } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { Label, PlacePill, PlaceRow, pills } from './parts';

type Props = {
  place: AyahRef;
  page: number;
  before: AyahRef | null;
  /** Closes the sheet and goes there. */
  onGo: (to: AyahRef) => void;
};

/** Goes to any place in the Quran: by search, page or juz, or to a saved page. */
export function GotoBody({ place, page, before, onGo }: Props) {
  const i18n = useI18n();
  const { t, number } = i18n;
  const [typed, setTyped] = useState('');
  const [pageTyped, setPageTyped] = useState('');
  const { width } = useLayout();
  const saved = settings.use(({ quran }) => quran.bookmarks.filter((mark) => mark.page));
  const rows = goToRows(typed, i18n);

  const goToPage = () => {
    const wanted = typedPage(pageTyped);
    if (wanted) onGo(pageStart(wanted));
    else toast(t('reader.toast.pageRange'));
  };
  return (
    <View>
      <SearchField
        testID="goto.search"
        label={t('reader.r2.goto.find')}
        query={typed}
        onQuery={setTyped}
        returnKeyType="go"
        onSubmitEditing={() => rows?.[0] && onGo(rows[0].to)}
      />
      {rows?.map(({ key, title, detail, to, isSurah }) => (
        <PlaceRow
          key={key}
          icon={isSurah ? 'book' : 'lines'}
          title={title}
          detail={detail}
          onPress={() => onGo(to)}
        />
      ))}
      {rows?.length === 0 && <LiveText style={[text.help, styles.none]}>{t('reader.r2.goto.none')}</LiveText>}
      <View style={styles.page}>
        <TextField
          testID="goto.page"
          label={t('reader.slider')}
          placeholder={t('reader.goto.field', { n: number(page) })}
          value={pageTyped}
          onChangeText={(now) => setPageTyped(now.replace(/[^0-9]/g, '').slice(0, 3))}
          keyboardType="number-pad"
          returnKeyType="go"
          onSubmitEditing={goToPage}
          style={styles.field}
        />
        <Button label={t('reader.goto.go')} onPress={goToPage} style={styles.go} />
      </View>

      <Label>{t('reader.goto.juz')}</Label>
      <View style={pills}>
        {Array.from({ length: JUZ_COUNT }, (_, at) => at + 1).map((juz) => (
          <PlacePill
            key={juz}
            label={number(juz)}
            said={t('reader.start.juz', { n: number(juz) })}
            on={juz === juzOf(place.surah, place.ayah)}
            style={width < TEN_WIDTH ? styles.sixth : styles.tenth}
            onPress={() => onGo(juzStart(juz))}
          />
        ))}
      </View>

      {saved.length > 0 && (
        <>
          <Label>{t('reader.goto.saved')}</Label>
          <View style={pills}>
            {saved.map((mark) => (
              <PlacePill
                key={mark.page}
                label={surahName(mark.surah)}
                value={number(mark.page ?? 0)}
                onPress={() => onGo(pageStart(mark.page ?? 1))}
              />
            ))}
          </View>
        </>
      )}
      {before && (
        <>
          <Label>{t('reader.goto.before')}</Label>
          <View style={pills}>
            <PlacePill
              label={t('reader.goto.back', { surah: surahName(before.surah), ayah: number(before.ayah) })}
              value={number(pageOf(before.surah, before.ayah))}
              onPress={() => onGo(before)}
            />
          </View>
        </>
      )}
    </View>
  );
}

/** From this width on there are ten juz in a line, below it six: either way all lines are full. */
const TEN_WIDTH = 600;

const juz = { flexGrow: 1, minWidth: 0, paddingHorizontal: 0 };

const styles = StyleSheet.create({
  sixth: { ...juz, flexBasis: '14%' },
  tenth: { ...juz, flexBasis: '8.4%' },
  none: { paddingVertical: 18, textAlign: 'center' },
  page: { flexDirection: 'row', gap: 10, marginTop: 14 },
  field: { flex: 1 },
  go: { width: 110 },
});
