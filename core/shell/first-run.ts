import type { Settings } from '@/core/document/document';
import { toCalcSettings, withSchool } from '@/core/document/updaters';
import { calcCompare, placeLabel } from '@/core/home/calculation';
import { type AsrChoice, asrChoiceOf, schoolForChoice } from '@/core/prayer/asr';
import { clockDiffers, placeDateAt } from '@/core/prayer/civil-date';
import { dayEvents, tryCalculate } from '@/core/prayer/day';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';

// Leads a new user to their own prayer times: a welcome, the place, the adhan, and when asr begins.

export type FirstRunStep = 'welcome' | 'place' | 'adhan' | 'times';

/** What the phone allows. "denied" means that the app can't ask any more. */
export type FirstRunAsk = { notifications: 'granted' | 'ask' | 'denied'; exact: boolean };

export const needsFirstRun = ({ setupComplete, schoolAsked }: Settings) => !setupComplete || !schoolAsked;

export const adhanStepNeeded = ({ notifications, exact }: FirstRunAsk) =>
  notifications !== 'granted' || !exact;

/** Null if nothing is left to ask. */
export function firstRunStart(settings: Settings, ask: FirstRunAsk): FirstRunStep | null {
  if (!settings.setupComplete) return 'welcome';
  return settings.schoolAsked ? null : stepAfterPlace(ask);
}

export const stepAfterPlace = (ask: FirstRunAsk): FirstRunStep => (adhanStepNeeded(ask) ? 'adhan' : 'times');

export function stepBefore(step: FirstRunStep, ask: FirstRunAsk): FirstRunStep | null {
  const before = {
    welcome: null,
    place: 'welcome',
    adhan: 'place',
    times: adhanStepNeeded(ask) ? 'adhan' : 'place',
  } as const;
  return before[step];
}

export const withAsrAnswer = (settings: Settings, choice: AsrChoice): Settings =>
  withSchool(settings, schoolForChoice(settings.school, choice));

export type AdhanStepView = ReturnType<typeof firstRunAdhanView>;

export function firstRunAdhanView(now: Date, settings: Settings, i18n: I18n, ask: FirstRunAsk) {
  const { t } = i18n;
  const { zone = '' } = settings.location;
  const day = tryCalculate(() => dayEvents(placeDateAt(now, zone), toCalcSettings(settings)));
  const elsewhere = clockDiffers(zone, now);
  const isPending = (prayer: FardPrayer) => prayer === 'asr' && !settings.schoolAsked;
  const denied = ask.notifications === 'denied';
  return {
    title: t('firstRun.adhan.title'),
    heading: t('firstRun.adhan.heading'),
    lead: t(`firstRun.adhan.${elsewhere ? 'leadElsewhere' : 'lead'}`, { place: placeLabel(settings, i18n) }),
    /** The time is "" for asr until the user has chosen when it begins. */
    times: day
      ? FARD.map((prayer) => ({
          prayer,
          name: i18n.prayer(prayer),
          time: isPending(prayer) ? '' : i18n.time(day[prayer]),
        }))
      : [],
    asrNote: day && isPending('asr') ? t('firstRun.adhan.asrNext') : '',
    body: t(`firstRun.adhan.body.${adhanBody(ask)}`),
    turnOn: t(denied ? 'firstRun.adhan.openSettings' : 'firstRun.adhan.turnOn'),
    notNow: t('firstRun.adhan.notNow'),
    note: t('firstRun.adhan.notNow.note'),
  };
}

function adhanBody({ notifications, exact }: FirstRunAsk) {
  if (notifications === 'denied') return 'denied';
  if (notifications === 'granted') return exact ? 'on' : 'exact';
  return exact ? 'notify' : 'both';
}

export type TimesStepView = ReturnType<typeof firstRunTimesView>;

export function firstRunTimesView(now: Date, settings: Settings, i18n: I18n) {
  const { t } = i18n;
  const { place, method, school } = calcCompare(now, settings, i18n);
  const row = method.rows.find(({ selected }) => selected);
  const choice = settings.schoolAsked ? asrChoiceOf(settings.school) : null;
  return {
    title: t('firstRun.times.title'),
    place: { label: t('firstRun.times.for'), value: place.label },
    method: {
      label: t('firstRun.times.method'),
      name: row?.name ?? '',
      where: row?.where ?? '',
      times: row?.error || row?.times || '',
      change: place.change,
    },
    asr: {
      heading: t('firstRun.times.asr'),
      rows: school.rows.map((each) => ({ ...each, selected: each.id === choice })),
      note: t('firstRun.times.asr.note'),
    },
    done: { label: t(choice ? 'firstRun.times.done' : 'firstRun.times.choose'), enabled: choice !== null },
  };
}
