import { COMPANION } from '@/core/companion/content';
import { type NightSpan, nightLength } from '@/core/prayer/context';
import type { I18n } from '@/core/text/i18n';

export type QiyamRow = {
  id: 'tonight' | 'night' | 'half' | 'lastThird';
  label: string;
  help: string;
  value: string;
  gold: boolean;
};

export type QiyamSheetView = {
  title: string;
  lead: string;
  rows: QiyamRow[];
  references: string[];
  referencesLine: string;
  note: string;
};

/** What the night prayer is, and when tonight's best time for it begins. */
export function qiyamSheet(night: NightSpan, i18n: I18n): QiyamSheetView {
  const { t, time } = i18n;
  const row = (id: QiyamRow['id'], value: string, more = {}): QiyamRow => ({
    id,
    label: t(`home.qiyam.${id}`),
    help: '',
    value,
    gold: false,
    ...more,
  });
  const references = qiyamReferences(i18n);
  return {
    title: t('home.qiyam.title'),
    lead: t('home.qiyam.lead'),
    rows: [
      row('tonight', t('home.qiyam.span', { maghrib: time(night.start), fajr: time(night.end) })),
      row('night', i18n.duration(nightLength(night))),
      row('half', time(night.halfNight)),
      row('lastThird', time(night.lastThird), { help: t('home.qiyam.lastThird.help'), gold: true }),
    ],
    references,
    referencesLine: t('home.qiyam.references', { list: references.join(t('card.separator')) }),
    note: t('home.qiyam.note'),
  };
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
