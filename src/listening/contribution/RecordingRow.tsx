import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { portionText } from '@/core/hifz/route';
import { receiptOf } from '@/core/listening/contribution/sender';
import { recordingDetail, recordingLength } from '@/core/listening/contribution/texts';
import { onForeground } from '@/src/platform/app-state';
import { claimSound } from '@/src/platform/claim-sound';
import { onPhoneAudio } from '@/src/platform/phone-audio';
import { openSound } from '@/src/platform/sound';
import type { Sound } from '@/src/platform/sound.types';
import { Text } from '@/src/platform/text';
import { toast } from '@/src/state/toast';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { contributor } from './contributor';
import { askFirst, maySend } from './questions';
import { recordings, type SavedRecording } from './recordings';

/** A recording, with buttons to play, send and delete it. */
export function RecordingRow({ item }: { item: SavedRecording }) {
  const i18n = useI18n();
  const { t, date } = i18n;
  const { meta, unanswered } = item;
  const { id } = meta;
  const state = recordings.useState(id);
  const invited = contributor.use(() => contributor.invited() !== null);
  const player = usePlayer(id);
  const [withdrawing, setWithdrawing] = useState(false);
  const [refused, setRefused] = useState('');
  const sending = state?.kind === 'sealing' || state?.kind === 'sending';
  const mayBeSent = meta.sent !== undefined || unanswered || sending;

  const send = async () => {
    setRefused('');
    if (await maySend(i18n)) await recordings.sendContribution(id);
  };
  const remove = async () => {
    if (!(await askFirst(mayBeSent ? 'withdraw' : 'delete', i18n))) return;
    player.stop();
    setRefused('');
    setWithdrawing(true);
    const end = await recordings.deleteContribution(id);
    setWithdrawing(false);
    const receipt = meta.sent?.receipt ?? receiptOf(id);
    if (end === 'deleted') toast(t('contribR2.withdrawn'), WITHDRAWN_MS);
    else if (end === 'not-sent') toast(t('contrib.deleted'));
    else setRefused(t(`contribR2.withdraw.${end}`, { receipt }));
  };
  const values = {
    range: portionText(meta.range, i18n),
    date: date(new Date(meta.createdAt)),
    seconds: recordingLength(meta, i18n),
  };
  return (
    <View style={styles.row} testID="recording">
      <Text style={text.smallName}>{t('contrib.item', values)}</Text>
      <LiveText style={text.detail}>
        {withdrawing ? t('contribR2.withdrawing') : recordingDetail({ ...item, state }, i18n)}
      </LiveText>
      <View style={styles.buttons}>
        <SmallButton
          label={t(player.playing ? 'contribR2.stop' : 'contribR2.play')}
          on={player.playing}
          onPress={player.toggle}
        />
        {!meta.sent && invited && <SmallButton label={t('contrib.send')} busy={sending} onPress={send} />}
        <SmallButton
          kind="quiet"
          label={t(mayBeSent ? 'contribR2.withdraw' : 'contrib.delete')}
          busy={withdrawing}
          onPress={remove}
        />
      </View>
      {refused !== '' && (
        <LiveText alert style={[text.help, { color: color.error }]}>
          {refused}
        </LiveText>
      )}
      {player.failed && <Text style={[text.help, { color: color.error }]}>{t('contribR2.play.failed')}</Text>}
    </View>
  );
}

const LOAD_MS = 5000;
/** Longer than usual, since the user wants to be sure of it. */
const WITHDRAWN_MS = 4000;

/** Plays a recording. Stops when the row is removed, the app is left or the headphones are unplugged. */
function usePlayer(id: string) {
  const sound = useRef<Sound | null>(null);
  const [state, setState] = useState<'silent' | 'playing' | 'failed'>('silent');
  const end = (next: typeof state) => {
    sound.current?.release();
    sound.current = null;
    setState(next);
  };
  const [hush] = useState(() => () => end('silent'));
  const play = () => {
    let loaded = false;
    claimSound(hush);
    const opened = openSound(recordings.recordingUri(id), (status) => {
      if (sound.current !== opened) return;
      if (status.loaded && !loaded) {
        loaded = true;
        opened.play();
      }
      if (status.finished) end('silent');
    });
    sound.current = opened;
    setState('playing');
    setTimeout(() => {
      if (sound.current === opened && !loaded) end('failed');
    }, LOAD_MS);
  };
  useFocusEffect(useCallback(() => hush, [hush])); // another screen has no button for it
  useEffect(() => {
    const leave = onForeground((active) => active || hush());
    return () => {
      leave();
      hush();
    };
  }, [hush]);
  useEffect(() => onPhoneAudio((event) => event === 'headphones-out' && hush()), [hush]);
  return {
    playing: state === 'playing',
    failed: state === 'failed',
    stop: () => end('silent'),
    toggle: () => (state === 'playing' ? end('silent') : play()),
  };
}

const styles = StyleSheet.create({
  row: { gap: 6 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingTop: 6 },
});
