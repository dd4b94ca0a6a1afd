import { adhanSignAt, type SoundKind } from '@/core/adhan/sound';
import type { Settings } from '@/core/document/document';
import { type DeviceRecords, defaultDeviceRecords } from '@/core/document/records';
import type { IqamahStand } from '@/core/masjid/congregation';
import { withEffectiveMasjid } from '@/core/masjid/in-force';
import { jumuahSessionName, jumuahSessions } from '@/core/masjid/jumuah';
import { FRIDAY, todayAt, weekdayOf } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import type { FardPrayer } from '@/core/prayer/terms';
import type { I18n, TextPart } from '@/core/text/i18n';
import { appendCity, formatTimeIn, formatTimeWithCity } from '@/core/text/zone-times';
import { homeAdhanAt, pendingAdhanAt } from './adhan';
import { type HomeDay, homeCountdown } from './day';

/** The prayer that the home shows in large letters. */
export type HomeHero = {
  /** Whether it has begun. */
  now: boolean;
  label: string;
  prayer: FardPrayer;
  name: string;
  begins: { label: string; time: string };
  iqamah: { label: string; time: string } | null;
  line: TextPart[];
  extra: string;
  /** Around the beginning and the end of a fast: what happens then, in its order. */
  steps?: HeroStep[];
  sign: { prayer: FardPrayer; sound: SoundKind; label: string };
};

export type StepMoment = 'iftar' | 'suhoorEnds' | 'adhan' | 'iqamah';

/** One or several moments of the same minute; the first gives the id. */
export type HeroStep = {
  id: StepMoment;
  label: string;
  time: string;
  at: Date;
  state: 'done' | 'cur' | '';
  adhan: boolean;
};

/** What a hero is built from. */
export type HeroInput = {
  context: PrayerContext;
  day: HomeDay;
  settings: Settings;
  i18n: I18n;
  device?: DeviceRecords | null;
};

export function prayerHero(input: HeroInput): HomeHero {
  const { context, day, settings, i18n } = input;
  const then = { prayer: i18n.prayer(day.next), time: i18n.time(day.nextAt) };
  const prayer = day.cur ?? day.next;
  const pending = day.cur && pendingAdhanAt(context, settings);
  const extras = day.inWindow
    ? [i18n.t('stage.then', then)]
    : [
        prayer === 'dhuhr' ? fridayLine(input) : '',
        pending ? i18n.t('card.adhanAt', { time: i18n.time(pending) }) : '',
      ];
  return {
    ...heroBase(prayer, day.curStart ?? day.nextAt, day.shownIqamah, input),
    line: homeCountdown(day, context, i18n),
    extra: joinParts(extras, i18n),
  };
}

/** What the hero of every prayer has. */
export function heroBase(
  prayer: FardPrayer,
  start: Date,
  iqamah: IqamahStand | null,
  { context, settings, i18n, device }: HeroInput,
): Omit<HomeHero, 'line' | 'extra'> {
  const { at } = context;
  const now = at >= start;
  const name = i18n.prayer(prayer);
  const adhanAt = homeAdhanAt(prayer, start, settings);
  const sound = adhanSignAt(settings, device ?? defaultDeviceRecords(), at, prayer, adhanAt);
  return {
    now,
    label: i18n.t(now ? 'home.now' : 'home.next'),
    prayer,
    name,
    begins: { label: i18n.t(now ? 'home.began' : 'home.begins'), time: i18n.time(start) },
    iqamah: iqamah && {
      label: appendCity(
        i18n,
        i18n.t(`home.${iqamah.jumuah ? 'jumuah' : 'iqamah'}`),
        iqamah.zone,
        at,
        'heading',
      ),
      time: formatTimeIn(i18n, iqamah.at, iqamah.zone),
    },
    sign: {
      prayer,
      sound,
      label: i18n.t('home.times.sound.prayer', {
        prayer: name,
        sound: i18n.t(`home.times.sound.${sound}`),
      }),
    },
  };
}

export const joinParts = (texts: string[], { t }: I18n) => texts.filter(Boolean).join(t('card.separator'));

/** The next Friday session, with those of its times that are still to come. "" if there is none. */
export function fridayLine({
  context,
  settings,
  i18n,
}: Pick<HeroInput, 'context' | 'settings' | 'i18n'>): string {
  const { at } = context;
  const isFriday = weekdayOf(todayAt(at, settings)) === FRIDAY;
  if (!isFriday || withEffectiveMasjid(settings, at).friday.sessions.length === 0) return '';

  const sessions = jumuahSessions(context, settings);
  const index = sessions.findIndex(({ prayer }) => prayer > at);
  if (index < 0) return '';
  const { khutbah, prayer, prayerSet, zone } = sessions[index];
  return joinParts(
    [
      jumuahSessionName(sessions, index, i18n),
      khutbah && khutbah > at
        ? i18n.t('card.khutbahAt', { time: formatTimeWithCity(i18n, khutbah, zone) })
        : '',
      prayerSet ? i18n.t('card.jumuahAt', { time: formatTimeWithCity(i18n, prayer, zone) }) : '',
    ],
    i18n,
  );
}
