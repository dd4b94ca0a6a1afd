import type { Settings } from '@/core/document/document';
import { type DeviceRecords, QUIET_SPANS } from '@/core/document/records';
import { ADHAN_SOUNDS, type AdhanSound } from '@/core/document/terms';
import { adhanSoundOf } from '@/core/document/updaters';
import { reckoningOf } from '@/core/masjid/reckoning';
import { placeDay, ramadanDay } from '@/core/prayer/hijri';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';
import { type QuietSpan, quietEndsAt, quietFor, todayAdhans } from './sound';

// Texts of the sheet that sets how each adhan sounds, and what other screens say about it.

/** `action` is what the button does: ask for the permission, or open the phone's settings. */
type NotifyOffWarning = { text: string; action: 'ask' | 'settings'; label: string };

export type SoundChoice = { sound: AdhanSound; label: string; a11y: string; selected: boolean };
type SoundRow = {
  prayer: FardPrayer;
  name: string;
  /** The time of today's adhan, or where to switch it on. */
  time: string;
  off: boolean;
  focus: boolean;
  choices: SoundChoice[];
};
type QuietChoice = { span: QuietSpan; label: string; enabled: boolean };

export type SoundSheetView = {
  title: string;
  warning: NotifyOffWarning | null;
  enabled: boolean;
  quiet: { on: true; text: string; undo: string } | { on: false; label: string; options: QuietChoice[] };
  heads: string[];
  rows: SoundRow[];
  all: { label: string; choices: SoundChoice[] };
  notes: string[];
};

type SoundPill = { kind: 'notifyOff' | 'quiet'; text: string };

type SoundSheetInput = {
  settings: Settings;
  device: DeviceRecords;
  now: Date;
  i18n: I18n;
  /** Null until the phone has answered, which counts as on. */
  notificationsOn: boolean | null;
  canAskAgain?: boolean;
  focus?: FardPrayer | null;
};

export function adhanSoundSheet(input: SoundSheetInput): SoundSheetView {
  const { settings, device, now, i18n, canAskAgain = false, focus } = input;
  const { t } = i18n;
  const enabled = input.notificationsOn !== false;
  const quietEnd = quietEndsAt(device, now);
  const today = todayAdhans(settings, device, now);
  const inRamadan = ramadanDay(placeDay(now, settings.location.zone ?? ''), reckoningOf(settings)) !== null;

  const sounds = FARD.map((prayer) => adhanSoundOf(settings, prayer));
  const shared = sounds.every((sound) => sound === sounds[0]) ? sounds[0] : null;
  const choices = (whose: string, selected: AdhanSound | null): SoundChoice[] =>
    ADHAN_SOUNDS.map((sound) => {
      const label = adhanSoundName(sound, i18n);
      return {
        sound,
        label,
        a11y: t('sound.choice', { sound: label, prayer: whose }),
        selected: sound === selected,
      };
    });

  return {
    title: t('sound.title'),
    warning: enabled ? null : notifyOffWarning(canAskAgain, i18n),
    enabled,
    quiet: quietEnd
      ? { on: true, text: t('sound.quiet.on', { time: i18n.time(quietEnd) }), undo: t('sound.quiet.undo') }
      : {
          on: false,
          label: t('sound.quiet.label'),
          options: QUIET_SPANS.map((span) => ({
            span,
            label: t(`sound.quiet.${span}`),
            enabled: enabled && quietFor(span, settings, now) !== null,
          })),
        },
    heads: ADHAN_SOUNDS.map((sound) => adhanSoundName(sound, i18n)),
    rows: FARD.map((prayer, index) => {
      const name = i18n.prayer(prayer);
      const { at, sound } = today[prayer];
      const off = sound === 'off';
      return {
        prayer,
        name: prayer === 'maghrib' && inRamadan ? t('sound.row.iftar', { prayer: name }) : name,
        time: off ? t('sound.off') : at ? i18n.time(at) : '',
        off,
        focus: prayer === focus,
        choices: choices(name, sounds[index]),
      };
    }),
    all: { label: t('sound.all'), choices: choices(t('sound.all'), shared) },
    notes: [t('sound.note'), t('sound.silenced')],
  };
}

export function notifyOffWarning(canAskAgain: boolean, { t }: I18n): NotifyOffWarning {
  const text = t('sound.notifyOff');
  return canAskAgain
    ? { text, action: 'ask', label: t('sound.notifyOff.allow') }
    : { text, action: 'settings', label: t('sound.notifyOff.settings') };
}

/** What other screens say while no adhan can be heard. */
export function adhanSoundPill(
  device: DeviceRecords,
  now: Date,
  i18n: I18n,
  notificationsOn: boolean | null,
): SoundPill | null {
  if (notificationsOn === false) return { kind: 'notifyOff', text: i18n.t('sound.notifyOff.pill') };
  const text = adhanQuietPill(device, now, i18n);
  return text === null ? null : { kind: 'quiet', text };
}

export function adhanQuietPill(device: DeviceRecords, now: Date, i18n: I18n): string | null {
  const end = quietEndsAt(device, now);
  return end && i18n.t('sound.quiet.pill', { time: i18n.time(end) });
}

/** Confirms a choice, and names the chosen prayers whose adhan stays off all the same. */
export function adhanSoundDone(
  which: FardPrayer | 'all',
  sound: AdhanSound,
  { adhan }: Settings,
  i18n: I18n,
): string {
  const prayer = which === 'all' ? i18n.t('sound.all') : i18n.prayer(which);
  const done = i18n.t('sound.set', { prayer, sound: adhanSoundName(sound, i18n) });
  const chosen = which === 'all' ? FARD : [which];
  const off = chosen.filter((each) => !adhan.enabled[each]).map((each) => i18n.prayer(each));
  return off.length > 0 ? i18n.t('sound.set.off', { done, prayers: off.join(', ') }) : done;
}

/** The prayers whose adhan isn't heard, for the row in the settings. */
export function adhanSoundSummary(settings: Settings, i18n: I18n): string {
  const list = FARD.flatMap((prayer) => {
    const on = settings.adhan.enabled[prayer];
    const sound = adhanSoundOf(settings, prayer);
    return on && sound === 'adhan'
      ? []
      : i18n.t('settings.adhanSound.value.item', {
          prayer: i18n.prayer(prayer),
          sound: on ? adhanSoundName(sound, i18n) : i18n.t('settings.adhan.off'),
        });
  }).join(' · ');
  return list ? i18n.t('settings.adhanSound.value.some', { list }) : i18n.t('settings.adhanSound.value.all');
}

const adhanSoundName = (sound: AdhanSound, { t }: I18n): string => t(`sound.${sound}`);
