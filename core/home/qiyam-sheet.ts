import { COMPANION } from '@/core/companion/content';
import { DAY_MS } from '@/core/numbers';
import { type NightSpan, nightLength } from '@/core/prayer/context';
import { SHORT_DATE } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';

export type QiyamRow = { label: string; help: string; value: string; gold: boolean };

export type QiyamSheetView = {
  title: string;
  lead: string;
  rows: QiyamRow[];
  references: string[];
  referencesLine: string;
  note: string;
};

/** What the night prayer is, and when its best time begins in a night. */
export function qiyamSheet(night: NightSpan, now: Date, i18n: I18n): QiyamSheetView {
  const { t, time } = i18n;
  const row = (label: string, value: string): QiyamRow => ({ label, help: '', value, gold: false });
  const date = isTonight(night, now) ? t('home.qiyam.tonight') : i18n.dateWith(night.start, SHORT_DATE);
  const references = qiyamReferences(i18n);
  return {
    title: t('home.qiyam.title'),
    lead: t('home.qiyam.lead'),
    rows: [
      row(date, t('home.qiyam.span', { maghrib: time(night.start), fajr: time(night.end) })),
      row(t('home.qiyam.night'), i18n.duration(nightLength(night))),
      row(t('home.qiyam.half'), time(night.halfNight)),
      {
        label: t('home.qiyam.lastThird'),
        help: t('home.qiyam.lastThird.help'),
        value: time(night.lastThird),
        gold: true,
      },
    ],
    references,
    referencesLine: t('home.qiyam.references', { list: references.join(t('card.separator')) }),
    note: t('home.qiyam.note'),
  };
}

/** Tonight is the current night, or the next one once the last has ended. */
function isTonight(night: NightSpan, now: Date): boolean {
  const lastEnd = Number(night.end) - DAY_MS;
  return Number(now) >= lastEnd && now < night.end;
}

function qiyamReferences(i18n: I18n): string[] {
  const { verses, hadith } = COMPANION.qiyamReferences;
  return [
    ...verses.map(({ surah, from, to }) => {
      const ayahs = [...new Set([from, to])].map((ayah) => i18n.number(ayah)).join('–');
      return i18n.t('home.qiyam.verse', { surah: i18n.number(surah), ayahs });
    }),
    ...hadith.map(({ ref }) => ref),
  ];
}
