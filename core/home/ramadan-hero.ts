import { inRamadan } from '@/core/companion/ramadan';
import { homeIqamahAt, type IqamahStand } from '@/core/masjid/congregation';
import { MINUTE_MS } from '@/core/numbers';
import type { FardPrayer } from '@/core/prayer/terms';
import { homeAdhanAt } from './adhan';
import { type HeroInput, type HomeHero, heroBase, joinParts, type StepMoment } from './hero';

// Once asr is prayed, people who fast wait for maghrib, and once isha is prayed for fajr. The home then shows that
// moment and what follows it, the adhan and the iqamah, until the last of them has passed.

type AwaitedPrayer = { prayer: FardPrayer; start: Date; iqamah: IqamahStand | null };

/** Without a known iqamah a prayer counts as prayed this long after it began. */
const PRAYED_AFTER_MS = 30 * MINUTE_MS;

const COUNTDOWNS = {
  iftar: 'ramadan.iftarIn',
  suhoorEnds: 'ramadan.suhoorIn',
  adhan: 'home.adhanIn',
  iqamah: 'stage.iqamahIn',
} as const;

/** The hero around the beginning and the end of a day's fast; null at any other time. */
export function ramadanHero(input: HeroInput): HomeHero | null {
  const { context, settings, i18n } = input;
  const awaited = awaitedPrayer(input);
  if (!awaited || !inRamadan(awaited.start, settings)) return null;

  const { prayer, start, iqamah } = awaited;
  const steps = stepsOf([
    [prayer === 'maghrib' ? 'iftar' : 'suhoorEnds', start],
    ['adhan', homeAdhanAt(prayer, start, settings)],
    ...(iqamah?.inTime ? [['iqamah', iqamah.at] as const] : []),
  ]);
  const ahead = steps.findIndex(({ at }) => at > context.at);
  if (ahead < 0) return null;

  const about = heroBase(prayer, start, iqamah, input);
  const duration = i18n.duration(Number(steps[ahead].at) - Number(context.at));
  return {
    ...about,
    line: i18n.parts(COUNTDOWNS[steps[ahead].moments[0]], { duration }),
    extra: '',
    steps: steps.map(({ at, moments }, index) => ({
      id: moments[0],
      label: joinParts(
        moments.map((moment) => i18n.t(`home.step.${moment}`)),
        i18n,
      ),
      time: i18n.time(at),
      at,
      state: index < ahead ? 'done' : about.now && index === ahead ? 'cur' : '',
      adhan: moments.includes('adhan'),
    })),
  };
}

function awaitedPrayer({ context, day, settings }: HeroInput): AwaitedPrayer | null {
  const { cur, curStart, next, nextAt, shownIqamah } = day;
  if (!cur || !curStart || cur === 'dhuhr') return null;
  if (cur === 'maghrib' || cur === 'fajr') return { prayer: cur, start: curStart, iqamah: shownIqamah };
  const prayedAt = shownIqamah?.inTime ? Number(shownIqamah.at) : Number(curStart) + PRAYED_AFTER_MS;
  if (Number(context.at) < prayedAt) return null;
  return { prayer: next, start: nextAt, iqamah: homeIqamahAt(next, nextAt, settings) };
}

/** Sorts the moments and joins those of the same minute into one step. */
function stepsOf(moments: (readonly [StepMoment, Date])[]): { at: Date; moments: StepMoment[] }[] {
  const times = [...new Set(moments.map(([, at]) => Number(at)))].sort((a, b) => a - b);
  return times.map((time) => ({
    at: new Date(time),
    moments: moments.filter(([, at]) => Number(at) === time).map(([moment]) => moment),
  }));
}
