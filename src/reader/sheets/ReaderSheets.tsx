import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { quranLayers } from '@/core/content/list';
import { meaningTranslation } from '@/core/document/layers';
import { noteKey } from '@/core/document/reading';
import { partLabel } from '@/core/player/texts';
import { pageHolds } from '@/core/quran/pages';
import { SURAHS } from '@/core/quran/surahs';
import { type AyahRef, juzOf, type Portion, pageOf } from '@/core/quran/units';
import { markAyah } from '@/core/reader/bookmark';
import type { Reader } from '@/core/reader/reader';
import { shareContent, shareText } from '@/core/reader/share';
import type { ReaderSheet, ReaderState } from '@/core/reader/state';
import type { I18n } from '@/core/text/i18n';
import { copyText } from '@/src/platform/clipboard';
import { share } from '@/src/platform/share';
import { ChoosePlaylistSheet } from '@/src/player/playlists/ChoosePlaylistSheet';
import { NewPlaylistSheet } from '@/src/player/playlists/NewPlaylistSheet';
import { RepeatSheet } from '@/src/player/RepeatSheet';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { usePageFontReady } from '../page-fonts';
import { AddToBody } from './AddToBody';
import { type AyahAction, AyahBody } from './AyahBody';
import { GotoBody } from './GotoBody';
import { MeaningBody } from './MeaningBody';
import { NoteBody } from './NoteBody';
import { ShareCard } from './ShareCard';
import { TextBody } from './TextBody';

type Props = { reader: Reader; state: ReaderState };

/** The sheets of the reader. A closing sheet keeps its content until it has left the screen. */
export function ReaderSheets({ reader, state }: Props) {
  const i18n = useI18n();
  const { sheet } = state;
  const [last, setLast] = useState(sheet);
  useEffect(() => {
    if (isMain(sheet)) setLast(sheet);
  }, [sheet]);
  const shown = isMain(sheet) ? sheet : last;
  const meaningLayer = settings.use(meaningTranslation);
  const printKey = usePageFontReady(state.page, 'tajweed') && state.mode === 'page';
  const close = () => reader.open(null);
  const [repeated, setRepeated] = useState<AyahRef | null>(null);

  const copy = async (text: string) => {
    if (await copyText(text)) toast(i18n.t('reader.toast.copied'));
    else await share.text(text, i18n.t('reader.r2.share.title'));
  };
  const actOn = (surah: number, ayah: number) => (act: AyahAction) => {
    const at = { surah, ayah };
    if (act === 'note') return reader.open({ kind: 'note', ...at });
    if (act === 'addTo') {
      const kind = settings.read().quran.playlists.length > 0 ? 'addTo' : 'newList';
      return reader.open({ kind, surah, from: ayah, to: ayah });
    }
    close();
    switch (act) {
      case 'play':
        return reader.playFrom(at);
      case 'repeat':
        return setRepeated(at);
      case 'save':
        return toast(markAyah(settings, at, new Date(), i18n));
      case 'share':
        return reader.open({ kind: 'share', ...at });
      case 'copy':
        return copy(shareText(shareContent(quranText, settings.read(), i18n, meaningLayer, surah, ayah)));
      case 'recite':
        return router.push({
          pathname: '/hifz/tasmi',
          params: { surah: String(surah), from: String(ayah), to: String(ayah) },
        });
      case 'view':
        return reader.jumpTo(at, { mode: state.mode === 'verse' ? 'page' : 'verse' });
    }
  };

  const body = () => {
    switch (shown?.kind) {
      case 'ayah':
        return (
          <AyahBody
            at={shown}
            mode={state.mode}
            meaningLayer={meaningLayer}
            onAction={actOn(shown.surah, shown.ayah)}
          />
        );
      case 'text':
        return (
          <TextBody
            mode={state.mode}
            printKey={printKey}
            onMode={(mode) => {
              close();
              reader.setMode(mode);
            }}
          />
        );
      case 'meaning':
        return (
          <MeaningBody
            page={pageOf(shown.surah, shown.ayah)}
            meaningLayer={meaningLayer}
            onGo={(to) => {
              close();
              reader.jumpTo(to);
            }}
          />
        );
      case 'goto':
        return (
          <GotoBody
            place={state.place}
            page={reader.thePage()}
            before={state.before}
            onGo={(to) => {
              close();
              reader.goTo(to);
            }}
          />
        );
      case 'note':
        return <NoteBody key={noteKey(shown.surah, shown.ayah)} at={shown} onDone={close} />;
      case 'share':
        return (
          <ShareCard
            key={noteKey(shown.surah, shown.ayah)}
            content={shareContent(quranText, settings.read(), i18n, meaningLayer, shown.surah, shown.ayah)}
            onCopy={(text) => {
              close();
              void copy(text);
            }}
            onDone={close}
          />
        );
      case 'addTo':
        return <AddToBody part={partOf(shown)} onOpen={reader.open} />;
      default:
        return null;
    }
  };
  const first = sheet?.kind === 'newList' ? partOf(sheet) : undefined;
  return (
    <>
      <Sheet
        open={isMain(sheet)}
        onClose={close}
        page={shown?.kind}
        {...(shown && wordsOf(shown, meaningLayer, i18n))}
      >
        {body()}
      </Sheet>
      <NewPlaylistSheet
        open={first !== undefined}
        first={first}
        onClose={close}
        onCreated={({ name }) =>
          first && toast(i18n.t('reader.toast.added', { item: partLabel(first, i18n), list: name }))
        }
      />
      <ChoosePlaylistSheet
        part={sheet?.kind === 'chooseList' ? partOf(sheet) : null}
        onClose={close}
        onSaid={toast}
      />
      <RepeatSheet
        open={repeated !== null}
        onClose={() => setRepeated(null)}
        surah={(repeated ?? state.place).surah}
        cursor={(repeated ?? state.cursor).ayah}
        toAyah={() => repeated && reader.chooseAyah(repeated)}
        onSaid={toast}
      />
    </>
  );
}

const partOf = ({ surah, from, to }: Portion): Portion => ({ surah, from, to });

const isMain = (sheet: ReaderSheet | null) =>
  sheet !== null && sheet.kind !== 'newList' && sheet.kind !== 'chooseList';

function wordsOf(
  sheet: ReaderSheet,
  meaningLayer: string,
  i18n: I18n,
): { title?: string; subtitle?: string } {
  const { t, number } = i18n;
  const source = quranLayers().find(({ id }) => id === meaningLayer)?.source.name;
  const withSource = (words: string) => [words, source].filter(Boolean).join(' · ');
  const refOf = ({ surah, ayah }: { surah: number; ayah: number }) => ({
    surah: SURAHS[surah - 1].name,
    ref: `${number(surah)}:${number(ayah)}`,
  });
  switch (sheet.kind) {
    case 'ayah': {
      const page = number(pageOf(sheet.surah, sheet.ayah));
      const juz = number(juzOf(sheet.surah, sheet.ayah));
      return {
        title: t('reader.ref', refOf(sheet)),
        subtitle: withSource(t('reader.ayah.sub', { page, juz })),
      };
    }
    case 'meaning': {
      const page = pageOf(sheet.surah, sheet.ayah);
      return {
        title: t('reader.meaning.title', { n: number(page) }),
        subtitle: withSource(pageHolds(page, i18n)),
      };
    }
    case 'note':
      return { title: t('reader.note.title', refOf(sheet)), subtitle: t('reader.note.sub') };
    case 'text':
      return { title: t('reader.aa.title') };
    case 'goto':
      return { title: t('reader.goto.title'), subtitle: t('reader.r2.goto.sub') };
    case 'addTo':
      return {
        title: t('reader.addTo.title', refOf({ surah: sheet.surah, ayah: sheet.from })),
        subtitle: t('reader.addTo.sub'),
      };
    case 'share':
      return { title: t('reader.r2.share.title'), subtitle: t('reader.r2.share.sub') };
    default:
      return {};
  }
}
