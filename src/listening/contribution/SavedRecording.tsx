import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { MICS, ROOMS } from '@/core/listening/contribution/meta';
import { formatSeconds } from '@/core/listening/report-view';
import { Text } from '@/src/platform/text';
import { Chips } from '@/src/ui/controls/Chips';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { LiveRegion } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import type { ListenerEngine } from '../listener-engine';
import { RecordingRow } from './RecordingRow';
import { recordings } from './recordings';

/** The recording of the last check, with questions about it. */
export function SavedRecording({ id }: { id: string }) {
  const { t, bytes } = useI18n();
  useEffect(() => recordings.look(), []);
  const item = recordings.use((all) => all.find(({ meta }) => meta.id === id) ?? null);
  if (!item) return null;
  const { mic, room } = item.meta.about;
  return (
    <Glass strip style={styles.card}>
      <Text style={text.label}>{t('contrib.saved.title')}</Text>
      <RecordingRow item={item} />
      {!item.meta.sent && (
        <>
          <Text style={text.help}>{t('contrib.about.mic')}</Text>
          <Chips
            label={t('contrib.about.mic')}
            value={mic}
            onChange={(next) => recordings.updateContributionAbout(item.meta, { mic: next })}
            options={MICS.map((value) => ({ value, label: t(`contrib.about.mic.${value}`) }))}
          />
          <Text style={text.help}>{t('contrib.about.room')}</Text>
          <Chips
            label={t('contrib.about.room')}
            value={room ?? null}
            onChange={(next) => recordings.updateContributionAbout(item.meta, { room: next ?? undefined })}
            options={ROOMS.map((value) => ({ value, label: t(`contrib.about.room.${value}`) }))}
          />
          <Text style={text.help}>{t('contrib.send.help', { size: bytes(item.bytes) })}</Text>
        </>
      )}
    </Glass>
  );
}

/** Shown while the check is recorded. */
export function RecordingMark({ engine }: { engine: ListenerEngine }) {
  const i18n = useI18n();
  const seconds = engine.use(({ elapsedSeconds }) => Math.floor(elapsedSeconds));
  const label = i18n.t('contribR2.recording');
  return (
    <LiveRegion
      accessible
      aria-label={`${label}. ${i18n.t('contribR2.recording.help')}`}
      testID="recording-mark"
      style={styles.mark}
    >
      <View style={styles.dot} />
      <Text style={[text.label, { color: color.error }]}>{`${label} · ${formatSeconds(seconds, i18n)}`}</Text>
    </LiveRegion>
  );
}

const styles = StyleSheet.create({
  card: { padding: 20, gap: 14 },
  mark: {
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 6,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderRadius: 16,
    borderColor: color.error,
  },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: color.error },
});
