import {
  isAddedContent,
  quranLayers,
  quranPacks,
  reciterPack,
  reciters,
  scriptLayers,
} from '@/core/content/list';
import { contentName } from '@/core/content/names';
import type { QuranLayer, QuranPack } from '@/core/content/terms';
import { scriptLayer, translationInUse, transliterationInUse } from '@/core/document/layers';
import { field, settingsField, subfield } from '@/core/document/settings-fields';
import { PLAYER_PAUSE_OPTIONS, PLAYER_SPEED_OPTIONS, VERSE_SIZES, VOICE_MODES } from '@/core/document/terms';
import { withTranslation } from '@/core/document/updaters';
import { pauseAfterLabel, speedLabel } from '@/core/player/labels';
import { choiceRow, forDevice, type RowsContext, type SettingsRow, toggleRow } from '@/core/settings/rows';
import type { TextKey } from '@/core/text/en';

export function quranRows(context: RowsContext): SettingsRow[] {
  const { i18n, device, collections, takesCatalog } = context;
  const { t } = i18n;
  const say = (key: TextKey) => t(forDevice(context, key));
  const quran = settingsField('quran');
  const player = subfield(quran, 'player');

  /** A TV without support for the catalog only has the app's own content. */
  const here = <Item extends QuranLayer | QuranPack>(of: 'layer' | 'pack', items: readonly Item[]) =>
    device === 'phone' || takesCatalog ? items : items.filter(({ id }) => !isAddedContent(of, id));
  const named = (items: readonly (QuranLayer | QuranPack)[]) => (id: string) => {
    const item = items.find((each) => each.id === id);
    return item ? contentName(item, i18n) : t('quran.layer.off');
  };
  const layers = (kind: QuranLayer['kind']) =>
    here('layer', quranLayers()).filter((each) => each.kind === kind);
  const ids = (items: readonly { id: string }[]) => items.map(({ id }) => id);

  const scripts = here('layer', scriptLayers());
  const voices = here('pack', reciters());
  const spoken = here('pack', quranPacks()).some(({ kind }) => kind === 'translation');

  /** Switching off Arabic or translation switches on the other, so that never both are off. */
  const shown = (which: 'showArabic' | 'showTranslation', other: typeof which) =>
    field<boolean>(
      (settings) => settings.quran[which],
      (settings, on) =>
        quran.set(settings, { ...settings.quran, [which]: on, ...(!on && { [other]: true }) }),
    );

  return [
    {
      id: 'translation',
      kind: 'action',
      label: t('settings.quran.translation'),
      help: t('settings.quran.translation.help', { arabic: sourceName('ar') }),
      value: () => sourceName('en'),
    },
    toggleRow({
      id: 'quranArabic',
      label: t('settings.quran.arabic'),
      field: shown('showArabic', 'showTranslation'),
    }),
    toggleRow({
      id: 'quranTranslation',
      label: t('settings.quran.showTranslation'),
      field: shown('showTranslation', 'showArabic'),
    }),
    choiceRow({
      id: 'collection',
      label: t('settings.quran.collection'),
      help: (settings) => {
        const { count = 0 } = collections.find(({ id }) => id === settings.quran.collection) ?? {};
        return t('settings.quran.collection.help', { verses: i18n.count('verse', count) });
      },
      field: subfield(quran, 'collection'),
      offers: collections.map(({ id }) => id),
      text: (id) => t(`quran.collection.${id}`),
    }),
    choiceRow({
      id: 'quranScript',
      label: t('settings.quran.script'),
      help: t('settings.quran.script.help'),
      field: { ...subfield(quran, 'script'), get: (settings) => scriptLayer(settings)?.id ?? '' },
      offers: ids(scripts),
      text: named(scripts),
      shown: () => scripts.length > 1,
      only: 'tv',
    }),
    choiceRow({
      id: 'quranTranslit',
      label: t('settings.quran.transliteration'),
      help: say('settings.quran.transliteration.help'),
      field: { ...subfield(quran, 'transliteration'), get: transliterationInUse },
      offers: ['off', ...ids(layers('transliteration'))],
      text: named(layers('transliteration')),
      only: 'tv',
    }),
    choiceRow({
      id: 'quranLayerTr',
      label: t('settings.quran.ayahTranslation'),
      help: say('settings.quran.ayahTranslation.help'),
      field: field(translationInUse, withTranslation),
      offers: ['off', ...ids(layers('translation'))],
      text: named(layers('translation')),
      only: 'tv',
    }),
    toggleRow({
      id: 'quranWords',
      label: t('settings.quran.words'),
      help: say('settings.quran.words.help'),
      field: subfield(quran, 'followWords'),
    }),
    toggleRow({
      id: 'readerNativeText',
      label: t('settings.reader.nativeText'),
      help: t('settings.reader.nativeText.help'),
      field: subfield(quran, 'nativeText'),
      shown: () => context.nativeText === true,
      only: 'phone',
    }),
    choiceRow({
      id: 'quranVerseSize',
      label: t('settings.quran.verseSize'),
      help: t('settings.quran.verseSize.help'),
      field: subfield(quran, 'verseSize'),
      offers: VERSE_SIZES,
      text: (size) => t(`quran.verseSize.${size}`),
      only: 'tv',
    }),
    choiceRow({
      id: 'carDownloads',
      label: t('settings.quran.carDownloads'),
      help: say('settings.quran.carDownloads.help'),
      field: subfield(quran, 'carDownloads'),
      offers: ['any', 'wifi'] as const,
      text: (network) => t(`car.downloads.${network}`),
      only: 'phone',
    }),
    choiceRow({
      id: 'reciter',
      label: t('settings.quran.reciter'),
      help: t('settings.quran.reciter.choose.help'),
      field: { ...subfield(quran, 'reciter'), get: (settings) => reciterPack(settings.quran.reciter).id },
      offers: ids(voices),
      text: named(voices),
      shown: () => voices.length > 1,
      only: 'tv',
    }),
    choiceRow({
      id: 'quranVoice',
      label: t('settings.quran.voice'),
      help: say('settings.quran.voice.help'),
      field: subfield(player, 'voice'),
      offers: VOICE_MODES,
      text: (voice) => t(`settings.voice.${voice}`),
      shown: () => spoken,
    }),
    choiceRow({
      id: 'quranSpeed',
      label: t('settings.quran.speed'),
      field: subfield(player, 'rate'),
      offers: PLAYER_SPEED_OPTIONS,
      text: (rate) => speedLabel(rate, i18n),
    }),
    choiceRow({
      id: 'quranPause',
      label: t('settings.quran.pauseAfter'),
      help: t('settings.quran.pauseAfter.help'),
      field: subfield(player, 'pauseAfterMs'),
      offers: PLAYER_PAUSE_OPTIONS,
      text: (ms) => pauseAfterLabel(ms, i18n),
    }),
    toggleRow({
      id: 'quranSajdah',
      label: t('settings.quran.pauseSajdah'),
      help: t('settings.quran.pauseSajdah.help'),
      field: subfield(player, 'pauseAtSajdah'),
    }),
    toggleRow({
      id: 'quranContinue',
      label: t('settings.quran.continue'),
      field: subfield(player, 'continueNext'),
    }),
  ];
}

/** The publisher of a text of the Quran. */
export const sourceName = (layer: 'ar' | 'en') =>
  quranLayers().find(({ id }) => id === layer)?.source.name ?? '';
