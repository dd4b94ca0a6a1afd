import { type PrayerContext, prayerAtHand } from '@/core/prayer/context';
import type { I18n, TextValues } from '@/core/text/i18n';
import { placeCity } from '@/core/text/place-city';
import type { PlaceMove, StillHereQuestion } from './travel';

/** Texts that name the city have a twin for places without one. */
type StillText = 'chip' | 'body' | 'prayer' | 'ahead' | 'behind' | 'keep' | 'fine' | 'kept' | 'same';

export function stillHereSheet(question: StillHereQuestion, context: PrayerContext, i18n: I18n) {
  const city = placeCity(question.label, i18n);
  const text = (name: StillText, values?: TextValues) =>
    city ? i18n.t(`travel.still.${name}`, { city, ...values }) : i18n.t(`travel.still.${name}.plain`, values);
  const { prayer, start } = prayerAtHand(context) ?? context.next;
  const span = timeSpan(Math.abs(question.diffMinutes), i18n);
  return {
    chip: text('chip'),
    title: i18n.t('travel.still.title'),
    body: text('body'),
    prayerLabel: text('prayer', { prayer: i18n.prayer(prayer) }),
    prayerTime: i18n.time(start),
    prayerNote: i18n.t('travel.still.prayer.note'),
    clockLabel: i18n.t('travel.still.clock'),
    clockTime: i18n.time(context.at),
    clockNote: text(question.diffMinutes > 0 ? 'ahead' : 'behind', { span }),
    use: i18n.t('travel.still.use'),
    keep: text('keep'),
    fine: text('fine'),
    kept: text('kept'),
    same: text('same'),
  };
}

export function timesMovedSheet({ from, to }: PlaceMove, i18n: I18n) {
  const text = (name: 'chip' | 'title' | 'body', label: string) => {
    const city = placeCity(label, i18n);
    return city ? i18n.t(`travel.moved.${name}`, { city }) : i18n.t(`travel.moved.${name}.plain`);
  };
  return {
    chip: text('chip', to),
    title: text('title', to),
    body: text('body', from),
    closedBody: i18n.t('travel.moved.closedBody'),
    closed: i18n.t('travel.moved.closed'),
    later: i18n.t('travel.moved.later'),
    fine: i18n.t('travel.moved.fine'),
    done: i18n.t('travel.moved.done'),
  };
}

function timeSpan(minutes: number, i18n: I18n): string {
  if (minutes === 60) return i18n.t('travel.still.anHour');
  const hours = i18n.count('hour', Math.floor(minutes / 60));
  const rest = i18n.count('minute', minutes % 60);
  if (minutes % 60 === 0) return hours;
  return minutes < 60 ? rest : i18n.t('travel.still.span', { hours, minutes: rest });
}
