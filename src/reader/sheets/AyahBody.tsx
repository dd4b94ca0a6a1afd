import { Pressable, StyleSheet, View } from 'react-native';
import { isBookmarked } from '@/core/document/bookmarks';
import { layerDir, transliterationInUse } from '@/core/document/layers';
import { noteKey } from '@/core/document/reading';
import type { ReadMode } from '@/core/document/terms';
import { ayahMarkRows } from '@/core/quran/signs';
import type { AyahRef } from '@/core/quran/units';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { toggleProps } from '@/src/platform/toggle-props';
import { ink } from '@/src/quran/inks';
import { scriptAyah } from '@/src/quran/script-text';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color, font } from '@/src/ui/theme';
import { directionStyle } from '../direction-style';

export type AyahAction = 'play' | 'repeat' | 'save' | 'share' | 'note' | 'copy' | 'recite' | 'view' | 'addTo';

/** With larger letters a long word has no room on a button. */
const TILE_TEXT_SCALE = 1.3;

type Props = { at: AyahRef; mode: ReadMode; meaningLayer: string; onAction: (act: AyahAction) => void };

/** One ayah with its signs and texts, and all that can be done with it. */
export function AyahBody({ at: { surah, ayah }, mode, meaningLayer, onAction }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  /** Lets a long label shrink to about 11 px, however large the phone's letters are. */
  const least = 0.92 / Math.min(TILE_TEXT_SCALE, useFontScale());
  const { arabic, translit, saved, note } = settings.use((all) => {
    const layer = transliterationInUse(all);
    return {
      arabic: scriptAyah(quranText, all, surah, ayah),
      translit: layer === 'off' ? '' : quranText.ayah(layer, surah, ayah),
      saved: isBookmarked(all, surah, ayah),
      note: all.quran.notes[noteKey(surah, ayah)] ?? '',
    };
  });
  const meaning = meaningLayer && quranText.ayah(meaningLayer, surah, ayah);
  const tiles: { act: AyahAction; icon: IconName; label: string; on?: boolean }[] = [
    { act: 'play', icon: 'play', label: t('reader.act.play') },
    { act: 'repeat', icon: 'repeat', label: t('reader.act.repeat') },
    {
      act: 'save',
      icon: saved ? 'bookmarkOn' : 'bookmark',
      label: t(saved ? 'reader.act.saved' : 'reader.act.save'),
      on: saved,
    },
    { act: 'share', icon: 'share', label: t('reader.act.share') },
    {
      act: 'note',
      icon: 'note',
      label: t(note ? 'reader.act.yourNote' : 'reader.act.note'),
      on: note !== '',
    },
    { act: 'copy', icon: 'copy', label: t('reader.act.copy') },
    { act: 'recite', icon: 'mic', label: t('reader.act.recite') },
    {
      act: 'view',
      icon: mode === 'verse' ? 'book' : 'lines',
      label: t(mode === 'verse' ? 'reader.act.page' : 'reader.act.verse'),
    },
    { act: 'addTo', icon: 'list', label: t('reader.act.addTo') },
  ];

  return (
    <View style={styles.body}>
      {ayahMarkRows(surah, ayah, i18n).map(({ kind, label, say }) => (
        <View key={kind} style={styles.mark}>
          <Text style={[text.label, { color: kind === 'sajdah' ? color.aqua : color.gold }]}>
            {kind === 'ruku' ? `ع ${label}` : label}
          </Text>
          <Text style={[text.help, styles.say]}>{say}</Text>
        </View>
      ))}
      <Text style={[styles.arabic, { fontFamily: arabic.family }]}>{arabic.body}</Text>
      {translit ? <Text style={[text.body, { color: color.cream3 }]}>{translit}</Text> : null}
      {meaning ? (
        <Text style={[text.lead, directionStyle(layerDir(meaningLayer), 18)]}>{meaning}</Text>
      ) : null}
      {note ? (
        <Pressable
          role="button"
          aria-label={t('reader.act.yourNote')}
          onPress={() => onAction('note')}
          style={styles.note}
        >
          <Text style={text.body}>{note}</Text>
        </Pressable>
      ) : null}
      <View style={styles.tiles}>
        {tiles.map(({ act, icon, label, on }) => (
          <Pressable
            key={act}
            testID={`ayah.${act}`}
            role="button"
            aria-label={label}
            {...toggleProps(on)}
            onPress={() => onAction(act)}
            style={({ pressed }) => [styles.tile, pressed && { opacity: 0.7 }]}
          >
            <Icon name={icon} size={22} color={on ? color.gold : color.aqua} />
            <FitText lines={2} least={least} scaleCap={TILE_TEXT_SCALE} style={styles.tileLabel}>
              {label}
            </FitText>
          </Pressable>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  body: { gap: 12 },
  mark: { flexDirection: 'row', alignItems: 'baseline', gap: 12 },
  say: { flex: 1 },
  arabic: {
    fontSize: 27,
    lineHeight: 54,
    textAlign: 'right',
    writingDirection: 'rtl',
    color: color.cream,
  },
  note: { padding: 14, borderRadius: 16, backgroundColor: ink.card },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 8 },
  tile: {
    flexGrow: 1,
    flexBasis: '30%',
    minHeight: 82,
    alignItems: 'center',
    gap: 6,
    paddingTop: 14,
    paddingBottom: 8,
    paddingHorizontal: 4,
    borderRadius: 18,
    backgroundColor: ink.card,
  },
  tileLabel: {
    alignSelf: 'stretch',
    fontFamily: font.ui,
    fontSize: 12,
    lineHeight: 15,
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    textAlign: 'center',
    color: color.cream2,
  },
});
