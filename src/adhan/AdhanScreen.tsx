import { useIsFocused, useLocalSearchParams } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ADHAN_RECORDINGS, recordingKind } from '@/core/adhan/recordings';
import { adhanRecordingMs } from '@/core/adhan/sound';
import { adhanWordsView, duaView } from '@/core/adhan/words';
import { log } from '@/core/document/log';
import { FARD } from '@/core/prayer/terms';
import { useBack } from '@/src/platform/back';
import { claimSound } from '@/src/platform/claim-sound';
import { notices } from '@/src/platform/notices';
import { ensureAudioMode, openSound } from '@/src/platform/sound';
import { Text } from '@/src/platform/text';
import { Scene } from '@/src/stage/Scene';
import { goBackOrHome } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color, font, tabular, textEdge } from '@/src/ui/theme';
import { DuaCard, NameCard, PhraseCard } from './AdhanCards';
import { type AdhanCall, type AdhanProgress, adhanPosition, playAdhan } from './play-adhan';

type Params = { prayer?: string; at?: string; id?: string };

/**
 * Opens from the notice of an adhan. The adhan goes on, with its words to follow and to answer, and then comes the dua.
 */
export function AdhanScreen() {
  const { id, ...params } = useLocalSearchParams<Params>();
  const [call] = useState(() => parseCall(params));
  const [open, setOpen] = useState(call !== null);
  const close = () => setOpen(false);

  const focused = useIsFocused();
  useBack(open && focused, close);
  useEffect(() => {
    if (!open && focused) goBackOrHome();
  }, [open, focused]);
  useEffect(() => {
    if (!id) return;
    const dismiss = () => void notices.dismiss(id).catch(() => {});
    // A tap on the prayer's countdown leaves it sounding, and the adhan would be heard twice.
    dismiss();
    return dismiss;
  }, [id]);

  return (
    <View style={styles.screen}>
      <Scene />
      {call && <Adhan call={call} open={open} close={close} />}
    </View>
  );
}

/** Null for a prayer that doesn't exist, and for an adhan that is over. */
function parseCall({ prayer: name, at }: Params): AdhanCall | null {
  const prayer = FARD.find((each) => each === name);
  const firedAt = Date.parse(at ?? '') || null;
  const isOver = prayer && firedAt !== null && Date.now() - firedAt >= adhanRecordingMs(prayer);
  return prayer && !isOver ? { prayer, firedAt } : null;
}

type Props = { call: AdhanCall; open: boolean; close: () => void };

function Adhan({ call, open, close }: Props) {
  const i18n = useI18n();
  const chosen = settings.use();
  const { compact } = useLayout();
  const { top, bottom, left, right } = useSafeAreaInsets();
  const moment = useAdhanPlayback({ call, open, close });
  const dua = moment.phase === 'dua' && duaView(moment.positionMs, chosen, i18n);
  const recording = ADHAN_RECORDINGS[recordingKind(call.prayer)];
  const words = moment.phase === 'adhan' && adhanWordsView(recording, moment.positionMs, chosen, i18n);
  const prayer = i18n.prayer(call.prayer);
  return (
    <View
      style={[
        styles.frame,
        compact && styles.beside,
        { paddingTop: top + 16, paddingBottom: bottom + 20, paddingLeft: left, paddingRight: right },
      ]}
    >
      <View style={styles.words}>
        <Text role="heading" style={[text.label, styles.over, styles.head]}>
          {dua ? dua.title : i18n.t('mode.adhan')}
        </Text>
        <View style={styles.middle}>
          {dua ? <DuaCard {...dua} /> : words ? <PhraseCard {...words} /> : <NameCard name={prayer} />}
        </View>
      </View>
      <View style={[styles.foot, compact && styles.side]}>
        {(dua || words) && <Text style={[text.sign, styles.over]}>{prayer}</Text>}
        {call.firedAt !== null && (
          <Text style={[styles.time, dua && styles.small]}>{i18n.time(new Date(call.firedAt))}</Text>
        )}
        {dua && (
          <Text style={[text.body, styles.over]}>
            {i18n.t(moment.positionMs === null ? 'dua.say' : 'dua.playing')}
          </Text>
        )}
        <Button
          label={i18n.t(dua ? 'adhan.close' : 'adhan.stop')}
          icon={dua ? undefined : 'stop'}
          onPress={close}
          style={styles.button}
        />
      </View>
    </View>
  );
}

/** Plays the adhan and the dua while the screen is open. Returns how far they are. */
function useAdhanPlayback({ call, open, close }: Props): AdhanProgress {
  const [moment, notify] = useState<AdhanProgress>(() => ({
    phase: 'adhan',
    positionMs: adhanPosition(call),
  }));
  const play = useEffectEvent(() => {
    claimSound(close);
    ensureAudioMode((error) => log('audio-mode-error', error));
    const duaSource = require('@/src/assets/audio/dua-after-adhan.mp3');
    const { dua } = settings.read().adhan;
    return playAdhan(call, { dua, duaSource, openSound, notify, done: close });
  });
  useEffect(() => (open ? play() : undefined), [open]);
  return moment;
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: color.night },
  frame: { flex: 1, gap: 16 },
  beside: { flexDirection: 'row' },
  words: { flex: 1 },
  middle: { flex: 1, justifyContent: 'center' },
  /** Over the picture. */
  over: { ...textEdge, textAlign: 'center' },
  head: { paddingVertical: 8, color: color.gold },
  foot: { alignItems: 'center', gap: 4, paddingHorizontal: 16 },
  side: { width: 256, paddingStart: 0, justifyContent: 'center' },
  time: {
    ...textEdge,
    ...tabular,
    fontFamily: font.numeral,
    fontSize: 44,
    lineHeight: 50,
    color: color.cream,
  },
  small: { fontSize: 32, lineHeight: 36 },
  button: { alignSelf: 'center', minWidth: 240, marginTop: 16 },
});
