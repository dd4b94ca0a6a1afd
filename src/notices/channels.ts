import { ADHAN_AUDIO, recordingKind } from '@/core/adhan/recordings';
import type { AdhanSound } from '@/core/document/terms';
import type { FardPrayer } from '@/core/prayer/terms';
import type { TextKey } from '@/core/text/en';
import type { NoticeChannel } from '@/src/platform/notices.types';

const soundFile = (kind: keyof typeof ADHAN_AUDIO) => `${ADHAN_AUDIO[kind].uri}.mp3`;

type Channel = Omit<NoticeChannel, 'name'> & { name: TextKey };

/** Android never lets a channel change its sound: another sound takes a new id, and the old one is retired. */
export const CHANNEL: Record<'fajr' | 'standard' | 'vibrate' | 'silent' | 'gentle', Channel> = {
  fajr: {
    id: 'adhan-fajr-v1',
    name: 'notify.channel.fajr',
    importance: 'max',
    sound: soundFile('fajr'),
    vibration: [0, 250],
  },
  standard: {
    id: 'adhan-standard-v1',
    name: 'notify.channel.standard',
    importance: 'max',
    sound: soundFile('standard'),
    vibration: [0, 250],
  },
  vibrate: {
    id: 'prayer-vibrate-v1',
    name: 'notify.channel.vibrate',
    importance: 'high',
    sound: null,
    vibration: [0, 400, 200, 400],
  },
  silent: {
    id: 'prayer-silent-v2',
    name: 'notify.channel.silent',
    importance: 'high',
    sound: null,
    vibration: null,
  },
  gentle: {
    id: 'notices-gentle-v1',
    name: 'notice.channel.gentle',
    importance: 'low',
    sound: null,
    vibration: null,
  },
};

export const OLD_SILENT_CHANNEL = 'prayer-silent-v1';

export const adhanChannel = (prayer: FardPrayer, sound: AdhanSound): Channel =>
  CHANNEL[sound === 'adhan' ? recordingKind(prayer) : sound];
