import { isPageBookmarked } from '@/core/document/bookmarks';
import { translationInUse, withTranslationToggled } from '@/core/document/layers';
import { surahName } from '@/core/player/texts';
import { pageStart } from '@/core/quran/pages';
import type { BarItemId } from '@/core/reader/bar';
import { markPage } from '@/core/reader/bookmark';
import type { Reader } from '@/core/reader/reader';
import type { ReaderState } from '@/core/reader/state';
import type { I18n } from '@/core/text/i18n';
import { quran } from '@/src/player/quran';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';
import type { IconName } from '@/src/ui/icons/Icon';

export type BarItem = {
  id: BarItemId;
  icon: IconName;
  label: string;
  /** In the menu, which takes the items that the bar has no room for. */
  menuLabel: string;
  on?: boolean;
  onPress: () => void;
};

/** The buttons at the end of the reader's bar. */
export function useBarItems(reader: Reader, { mode, followState }: ReaderState): BarItem[] {
  const i18n = useI18n();
  const { t } = i18n;
  const isPageSaved = settings.use((all) => isPageBookmarked(all, reader.thePage()));
  const isTranslated = settings.use((all) => translationInUse(all) !== 'off');
  const backToPlaying = quran.use(({ player: { status, surah, ayah } }) =>
    followState === 'left' && status === 'playing' && ayah > 0
      ? t('reader.goto.back', { surah: surahName(surah), ayah: i18n.number(ayah) })
      : '',
  );

  const translation: BarItem = {
    id: 'translation',
    icon: 'globe',
    label: t('reader.translation.toggle'),
    menuLabel: t(isTranslated ? 'reader.translation.hide' : 'reader.translation.show'),
    on: isTranslated,
    onPress: () => toggleTranslation(i18n),
  };
  const meaning: BarItem = {
    id: 'meaning',
    icon: 'globe',
    label: t('reader.meaning'),
    menuLabel: t('reader.meaning'),
    onPress: () => reader.open({ kind: 'meaning', ...pageStart(reader.thePage()) }),
  };
  const pageMark: BarItem = {
    id: 'pageMark',
    icon: isPageSaved ? 'bookmarkOn' : 'bookmark',
    label: t('reader.pageMark'),
    menuLabel: t(isPageSaved ? 'reader.pageMark.saved' : 'reader.pageMark.save'),
    on: isPageSaved,
    onPress: () => toast(markPage(settings, reader.thePage(), new Date(), i18n)),
  };
  const text: BarItem = {
    id: 'text',
    icon: 'textSize',
    label: t('reader.text'),
    menuLabel: t('reader.textDisplay'),
    onPress: () => reader.open({ kind: 'text' }),
  };
  const heard: BarItem = {
    id: 'heard',
    icon: 'headphones',
    label: backToPlaying,
    menuLabel: backToPlaying,
    on: true,
    onPress: reader.backToPlaying,
  };
  const items = mode === 'verse' ? [translation, text] : [meaning, pageMark, text];
  return backToPlaying ? [...items, heard] : items;
}

function toggleTranslation({ t }: I18n) {
  const before = settings.read();
  settings.update(withTranslationToggled);
  if (settings.read() === before) return;
  const on = translationInUse(settings.read()) !== 'off';
  toast(t(on ? 'reader.toast.translationOn' : 'reader.toast.translationOff'));
}
