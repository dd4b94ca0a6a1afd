import { taraweehOn } from '@/core/companion/ramadan';
import type { Settings } from '@/core/document/document';
import type { AdhanSound } from '@/core/document/terms';
import type { IqamahStand } from '@/core/masjid/congregation';
import { masjidZone } from '@/core/masjid/in-force';
import { iqamahIsSet } from '@/core/masjid/iqamah';
import { computeNight, type NightSpan } from '@/core/prayer/context';
import type { PrayerDay } from '@/core/prayer/day';
import type { FardPrayer, PerPrayer } from '@/core/prayer/terms';
import type { SlotState } from '@/core/stage/timeline';
import type { I18n, TextPart } from '@/core/text/i18n';
import { cityIfOtherTime, formatTimeIn } from '@/core/text/zone-times';
import { homeAdhanAt, homeSound } from './adhan';

/** A line of a day's page: a prayer, or another moment of the day. */
export type DayRow = {
  id: FardPrayer | 'sunrise' | 'iftar' | 'taraweeh' | 'qiyam';
  name: string;
  fard: boolean;
  gold: boolean;
  sub: string;
  at: Date;
  time: string;
  /** A dash if this prayer has none while others do. `iqamahNote` then tells why. */
  iqamah: string;
  iqamahUnknown: boolean;
  iqamahNote: string;
  /** Its iqamah follows another rule than the day before. */
  changed: boolean;
  /** Only today's rows have a state, a tag and a countdown. */
  state: SlotState;
  tag: string;
  countdown: TextPart[] | null;
  /** Null for rows without an adhan, such as sunrise. `off`: the adhan is switched off. */
  sound: AdhanSound | null;
  off: boolean;
  /** The night that the qiyam row belongs to. */
  night: NightSpan | null;
};

/** What `dayRows` has to know about a day. */
export type DayPlan = {
  times: PrayerDay;
  /** Null if the next day can't be calculated. */
  nextFajr: Date | null;
  friday: boolean;
  ramadan: boolean;
  iqamah: PerPrayer<IqamahStand | null>;
  /** The settings with the masjid that is in force on that day. */
  settings: Settings;
};

const EMPTY_ROW = {
  fard: false,
  gold: false,
  sub: '',
  iqamah: '',
  iqamahUnknown: false,
  iqamahNote: '',
  changed: false,
  state: '',
  tag: '',
  countdown: null,
  sound: null,
  off: false,
  night: null,
} as const;

type DayRowsOptions = {
  /** The pages have a column of iqamah times. */
  iqamahs: boolean;
  isChanged: (prayer: FardPrayer) => boolean;
  sounds?: Partial<PerPrayer<string>>;
};

export function dayRows(plan: DayPlan, i18n: I18n, { iqamahs, isChanged, sounds }: DayRowsOptions): DayRow[] {
  const { times, friday, ramadan, settings } = plan;
  const { t } = i18n;
  const row = (id: DayRow['id'], name: string, at: Date, more: Partial<DayRow> = {}): DayRow =>
    Object.assign({ id, name, at, time: i18n.time(at) }, EMPTY_ROW, more);
  const fard = (prayer: FardPrayer, more: Partial<DayRow> = {}, at = times[prayer]) =>
    row(prayer, i18n.prayer(prayer), at, {
      ...iqamahCell(plan, prayer, iqamahs, i18n),
      fard: true,
      changed: isChanged(prayer),
      sound: homeSound(settings, prayer, sounds),
      off: !settings.adhan.enabled[prayer],
      ...more,
    });
  const maghrib = () => {
    if (!ramadan) return [fard('maghrib')];
    // The fast ends at sunset, though the adhan may be called a little later.
    const adhanAt = homeAdhanAt('maghrib', times.maghrib, settings);
    const isLater = adhanAt > times.maghrib;
    return [
      row('iftar', t('home.step.iftar'), times.maghrib, {
        gold: true,
        sub: isLater ? '' : t('home.times.sub.andAdhan'),
      }),
      fard('maghrib', { sub: isLater ? t('home.times.sub.adhan') : '' }, adhanAt),
    ];
  };
  const taraweehAt = taraweehOn(times, settings);
  const zone = masjidZone(settings);
  const night = plan.nextFajr && computeNight(times.maghrib, plan.nextFajr, times.nightStart);

  return [
    fard('fajr', ramadan ? { sub: t('home.times.sub.suhoorEnds') } : {}),
    row('sunrise', i18n.prayer('sunrise'), times.sunrise),
    fard('dhuhr', friday ? { name: t('home.jumuah') } : {}),
    fard('asr'),
    ...maghrib(),
    fard('isha'),
    ...(taraweehAt
      ? [
          row('taraweeh', t('ramadan.taraweeh'), taraweehAt, {
            time: formatTimeIn(i18n, taraweehAt, zone),
            sub: cityIfOtherTime(i18n, zone, taraweehAt),
          }),
        ]
      : []),
    ...(night ? [row('qiyam', i18n.prayer('qiyam'), night.lastThird, { night })] : []),
  ];
}

function iqamahCell(plan: DayPlan, prayer: FardPrayer, iqamahs: boolean, i18n: I18n): Partial<DayRow> {
  const { t } = i18n;
  const stand = plan.iqamah[prayer];
  if (stand) return { iqamah: formatTimeIn(i18n, stand.at, stand.zone) };
  if (!iqamahs) return {};
  const { settings, times } = plan;
  const reason = iqamahIsSet(prayer, times.date, settings)
    ? 'mtab.page.notUsedToday'
    : settings.masjid.source
      ? 'home.times.iqamah.notRead'
      : 'home.times.iqamah.notSet';
  return { iqamah: t('home.times.iqamah.none'), iqamahUnknown: true, iqamahNote: t(reason) };
}
