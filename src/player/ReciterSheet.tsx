import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { reciterPack, reciters, translationVoice } from '@/core/content/list';
import { spokenLanguage } from '@/core/content/names';
import { settingsField, subfield } from '@/core/document/settings-fields';
import type { VoiceMode } from '@/core/document/terms';
import { useContentList, useContentPickerAsk } from '@/src/content/catalog';
import { useNewContent } from '@/src/content/new-content';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { quran } from './quran';
import { PackRow } from './reciters/PackRow';
import { startDownload, stopDownload, usePackRows } from './reciters/pack-rows';
import { useReciterChoice } from './reciters/use-reciter-choice';

/** Chooses the reciter, and whether the translation is said after each ayah. */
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
      <Button outlined label={t('downloads.all')} onPress={toDownloads} style={styles.all} />
    </Sheet>
  );
}

/** Lists the reciters, with what of each is on this phone. A tap chooses one. */
export function ReciterRows() {
  const i18n = useI18n();
  const { t } = i18n;
  useContentPickerAsk();
  const { held } = useContentList();
  const current = settings.use(({ quran: { reciter } }) => reciterPack(reciter).id);
  const isNew = useNewContent({ of: 'pack', id: current });
  const isActive = quran.use(({ player: { status } }) => status === 'playing' || status === 'paused');
  const { check, choose } = useReciterChoice();
  const row = usePackRows();
  return (
    <>
      {reciters().map((pack) => {
        const { detail, action, missingBytes, ...more } = row(pack);
        const state = check?.id === pack.id ? check.state : null;
        const on = pack.id === current;
        const use = on
          ? t(isActive ? 'player.reciter.playing' : 'player.reciter.inUse')
          : t('player.reciter.use');
        const press = () => {
          if (action === 'stop') return stopDownload(pack);
          if (action === 'retry') startDownload(pack, missingBytes);
          if (!on) choose(pack.id);
        };
        return (
          <PackRow
            key={pack.id}
            {...more}
            title={pack.voice}
            badge={isNew('pack', pack.id) ? t('content.badge.new') : ''}
            detail={state && state !== 'checking' ? t(`player.reciter.tables.${state}`) : detail}
            end={state === 'checking' ? t('player.reciter.checking') : use}
            actionLabel={
              on || action === 'stop' || state ? '' : t('player.reciter.choose', { name: pack.voice })
            }
            on={on}
            onPress={press}
            onDownload={() => startDownload(pack, missingBytes)}
          />
        );
      })}
      {held.map(({ of, meta }) =>
        of === 'pack' && meta.kind === 'recitation' ? (
          <PackRow
            key={meta.id}
            {...row(meta)}
            downloadLabel=""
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
  const i18n = useI18n();
  const { t } = i18n;
  const voice = settings.use(({ quran: { player } }) => player.voice);
  const row = usePackRows();
  const pack = translationVoice();
  if (!pack) return null;
  const { detail, action, downloaded, missingBytes, ...more } = row(pack);
  const end: Record<VoiceMode, string> = {
    recitation: t('player.reciter.translation.off'),
    both: t('player.reciter.translation.on'),
    translation: t('player.reciter.translation.alone'),
  };
  const toggle = () => {
    if (action === 'stop') return stopDownload(pack);
    const next = voice === 'recitation' ? 'both' : 'recitation';
    settings.update((now) => subfield(subfield(settingsField('quran'), 'player'), 'voice').set(now, next));
    if (next === 'both' && (action === 'retry' || !downloaded)) startDownload(pack, missingBytes);
  };
  return (
    <>
      <Text style={[text.label, styles.heading]}>{t('player.reciter.translation')}</Text>
      <PackRow
        {...more}
        mark="اُ"
        title={t('player.reciter.translation.after', { language: spokenLanguage(pack, i18n) })}
        detail={
          action
            ? detail
            : downloaded
              ? pack.voice
              : t('player.reciter.translation.missing', { voice: pack.voice })
        }
        end={end[voice]}
        on={voice !== 'recitation'}
        onPress={toggle}
        onDownload={() => startDownload(pack, missingBytes)}
      />
      {voice !== 'recitation' && !downloaded && (
        <Text style={[text.fine, styles.note]}>{t('player.reciter.translation.alone.note')}</Text>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  all: { marginTop: 22 },
  heading: { marginTop: 24, marginBottom: 4 },
  note: { marginTop: 8 },
});
