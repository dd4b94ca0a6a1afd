import { router } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isAddedContent, reciterPack, reciters, translationVoice } from '@/core/content/list';
import type { QuranPack } from '@/core/content/terms';
import { at, part } from '@/core/document/parts';
import type { VoiceMode } from '@/core/document/terms';
import { type ReciterRow, reciterRow } from '@/core/player/reciter-rows';
import { catalogTablesRefused, useContentList, useContentPickerAsk } from '@/src/content/catalog';
import { markContentChosen, useNewContent } from '@/src/content/new-content';
import { hasVoiceFile, voiceControls, voiceDownloads, voiceKey, voices } from '@/src/content/voices';
import { gate } from '@/src/content/wifi-gate';
import { files } from '@/src/platform/files';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { ShareBar } from '@/src/ui/ShareBar';
import { Sheet } from '@/src/ui/Sheet';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, font, radius } from '@/src/ui/theme';
import { quran } from './quran';
import { timings } from './timings';

/** Who is heard: the reciters, and the voice of the translation. */
export function ReciterSheet({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { t } = useI18n();
  const toDownloads = () => {
    onClose();
    router.push('/downloads');
  };
  return (
    <Sheet open={open} onClose={onClose} title={t('player.reciter.title')} subtitle={t('player.reciter.sub')}>
      <View testID="reciters">
        <ReciterRows />
        <Translation />
      </View>
      <Button ghost label={t('downloads.all')} onPress={toDownloads} style={styles.all} />
    </Sheet>
  );
}

/** Every reciter with what of them is on this phone; a tap chooses one. */
export function ReciterRows() {
  const i18n = useI18n();
  const { t } = i18n;
  useContentPickerAsk();
  const { held } = useContentList();
  const current = settings.use(({ quran: { reciter } }) => reciterPack(reciter).id);
  const isNew = useNewContent({ of: 'pack', id: current });
  const sounds = quran.use(({ player: { status } }) => status === 'playing' || status === 'paused');
  const { check, choose } = useReciterChoice();
  const row = useRows();
  return (
    <>
      {reciters().map((pack) => {
        const { detail, act, ...more } = row(pack);
        const state = check?.id === pack.id ? check.state : null;
        const on = pack.id === current;
        const use = on
          ? t(sounds ? 'player.reciter.playing' : 'player.reciter.inUse')
          : t('player.reciter.use');
        const press = () => {
          if (act) runDownloadAction(pack, act, more.missingBytes);
          else if (!on) choose(pack.id);
        };
        return (
          <Row
            key={pack.id}
            {...more}
            title={pack.voice}
            badge={isNew('pack', pack.id) ? t('content.badge.new') : ''}
            detail={state && state !== 'checking' ? t(`player.reciter.tables.${state}`) : detail}
            end={state === 'checking' ? t('player.reciter.checking') : use}
            actionLabel={on || act || state ? '' : t('player.reciter.choose', { name: pack.voice })}
            on={on}
            onPress={press}
          />
        );
      })}
      {held.map(({ of, meta }) =>
        of === 'pack' && meta.kind === 'recitation' ? (
          <Row
            key={meta.id}
            {...row(meta)}
            get=""
            title={meta.voice}
            badge={t('content.badge.update')}
            detail={t('player.reciter.held')}
            end=""
          />
        ) : null,
      )}
    </>
  );
}

/** The translation said after each ayah. */
function Translation() {
  const { t } = useI18n();
  const voice = settings.use(({ quran: { player } }) => player.voice);
  const row = useRows();
  const pack = translationVoice();
  if (!pack) return null;
  const { detail, have, missingBytes, ...more } = row(pack);
  const language = pack.language === 'ur' ? t('player.reciter.language.ur') : pack.language;
  const end: Record<VoiceMode, string> = {
    recitation: t('player.reciter.translation.off'),
    both: t('player.reciter.translation.on'),
    translation: t('player.reciter.translation.alone'),
  };
  const toggle = () => {
    if (more.act) return runDownloadAction(pack, more.act, missingBytes);
    const next = voice === 'recitation' ? 'both' : 'recitation';
    settings.update((now) => at(at(part('quran'), 'player'), 'voice').set(now, next));
    if (next === 'both' && !have) startDownload(pack, pack.downloadBytes);
  };
  return (
    <>
      <Text style={[text.label, styles.heading]}>{t('player.reciter.translation')}</Text>
      <Row
        {...more}
        missingBytes={missingBytes}
        mark="اُ"
        title={t('player.reciter.translation.after', { language })}
        detail={
          more.act
            ? detail
            : have
              ? pack.voice
              : t('player.reciter.translation.missing', { voice: pack.voice })
        }
        end={end[voice]}
        on={voice !== 'recitation'}
        onPress={toggle}
      />
      {voice !== 'recitation' && !have && (
        <Text style={[text.fine, styles.note]}>{t('player.reciter.translation.alone.note')}</Text>
      )}
    </>
  );
}

/** What the row of a download promises for a tap. */
const runDownloadAction = (pack: QuranPack, act: 'stop' | 'retry', missingBytes: number) =>
  act === 'stop' ? voiceDownloads.cancel(pack.id) : startDownload(pack, missingBytes);

/** Large downloads start at the gate that minds the Wi-Fi. */
const startDownload = (pack: QuranPack, bytes: number) =>
  void gate.gatedStart(voiceKey(pack.id), bytes, voiceControls(pack));

function useRows(): (pack: QuranPack) => ReciterRow {
  const i18n = useI18n();
  voices.use();
  const [freeBytes, setFree] = useState<number | null>(null);
  useEffect(() => {
    files.room().then(setFree, () => setFree(null));
  }, []);
  return (pack) =>
    reciterRow(
      {
        pack,
        hasFile: (name) => hasVoiceFile(pack.id, name),
        manifest: voiceDownloads.cachedManifest(pack.id),
        progress: voiceDownloads.progress(pack.id),
        freeBytes,
      },
      i18n,
    );
}

type Check = { id: string; state: 'checking' | 'failed' | 'refused' };

/** An added reciter is chosen once its timings are here: without them nothing could be heard. */
function useReciterChoice() {
  const [check, setCheck] = useState<Check | null>(null);
  const last = useRef('');
  const selectReciter = (id: string) => {
    settings.update((now) => at(part('quran'), 'reciter').set(now, id));
    markContentChosen({ of: 'pack', id });
    setCheck(null);
  };
  const choose = async (id: string) => {
    if (check?.id === id && check.state === 'checking') return;
    last.current = id;
    if (!isAddedContent('pack', id) || timings.read(id)) return selectReciter(id);
    setCheck({ id, state: 'checking' });
    const here = await timings.open(id);
    if (last.current !== id) return;
    if (here) selectReciter(id);
    else setCheck({ id, state: catalogTablesRefused(id) ? 'refused' : 'failed' });
  };
  return { check, choose: (id: string) => void choose(id) };
}

type RowProps = Pick<ReciterRow, 'pack' | 'mark' | 'get' | 'missingBytes' | 'share'> & {
  title: string;
  detail: string;
  end: string;
  /** What a tap does, told instead of the name and `end`. */
  actionLabel?: string;
  badge?: string;
  on?: boolean;
  onPress?: () => void;
};

/** What is chosen stands on a light ground under a tick. To download a voice doesn't choose it, so that stands apart. */
function Row({
  pack,
  mark,
  title,
  badge = '',
  detail,
  end,
  actionLabel = '',
  get,
  missingBytes,
  share,
  on = false,
  onPress,
}: RowProps) {
  const { t } = useI18n();
  const label = [actionLabel || title, badge, actionLabel ? '' : end, detail].filter(Boolean).join(', ');
  return (
    <View style={[styles.row, on && styles.chosen, !onPress && styles.held]}>
      <RowPressable label={label} on={on} onPress={onPress}>
        <View style={[styles.avatar, on && styles.ticked]}>
          {on ? (
            <Icon name="check" size={22} color={color.night} />
          ) : (
            <Text maxFontSizeMultiplier={1.2} style={styles.mark}>
              {mark}
            </Text>
          )}
        </View>
        <View style={styles.words}>
          <View style={styles.line}>
            <Text numberOfLines={2} style={[text.name, styles.title]}>
              {title}
              {badge !== '' && <Text style={styles.badge}>{`  ${badge}`}</Text>}
            </Text>
            <Text aria-hidden style={[text.label, on && { color: color.aqua }]}>
              {end}
            </Text>
          </View>
          <Text style={text.help}>{detail}</Text>
          {share !== null && (
            <View style={styles.bar}>
              <ShareBar share={share} />
            </View>
          )}
        </View>
      </RowPressable>
      {get !== '' && (
        <SmallButton
          kind="quiet"
          icon="download"
          label={get}
          spoken={`${t('player.reciter.download', { name: title })}, ${get}`}
          onPress={() => startDownload(pack, missingBytes)}
          style={styles.get}
        />
      )}
    </View>
  );
}

type PressedProps = { label: string; on: boolean; onPress?: () => void; children: ReactNode };

const RowPressable = ({ label, on, onPress, children }: PressedProps) =>
  onPress ? (
    <Tap
      role="radio"
      aria-checked={on}
      aria-label={label}
      onPress={onPress}
      style={styles.press}
      pressedStyle={{ opacity: 0.8 }}
    >
      {children}
    </Tap>
  ) : (
    <View aria-label={label} style={styles.press}>
      {children}
    </View>
  );

const styles = StyleSheet.create({
  all: { marginTop: 22 },
  heading: { marginTop: 24, marginBottom: 4 },
  note: { marginTop: 8 },
  row: {
    gap: 4,
    paddingVertical: 12,
    paddingHorizontal: 12,
    borderRadius: radius.strip,
  },
  chosen: { backgroundColor: 'rgba(111, 224, 239, 0.1)' },
  held: { opacity: 0.6 },
  press: { flex: 1, minWidth: 0, minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 14 },
  avatar: {
    width: 42,
    height: 42,
    borderRadius: 21,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: color.goldLine,
  },
  ticked: { borderColor: color.aqua, backgroundColor: color.aqua },
  mark: { fontFamily: font.numeral, fontSize: 17, lineHeight: 22, color: color.gold },
  words: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 12 },
  title: { flexGrow: 1, flexShrink: 1 },
  badge: { fontFamily: font.ui, fontSize: 12, color: color.gold },
  bar: { marginTop: 8 },
  /** Under the words. */
  get: { alignSelf: 'flex-start', marginLeft: 56 },
});
