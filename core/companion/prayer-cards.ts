import type { Settings } from '@/core/document/document';
import type { DeviceRecords, PersonRecords, WindowKey } from '@/core/document/records';
import type { PrayerContext } from '@/core/prayer/context';
import { verseReference } from '@/core/quran/reference';
import type { PlainVerse } from '@/core/quran/script-verse';
import { SURAHS } from '@/core/quran/surahs';
import type { I18n } from '@/core/text/i18n';
import { COMPANION, type Thought, withoutRubAlHizb } from './content';
import { iftarLineAt } from './iftar';
import { type InvitationKind, invitationAt } from './invitation';
import { type CompanionLine, hadithLine, hadithReference } from './lines';
import { lastTenNightAt } from './nights';
import { inRamadan } from './ramadan';
import { tasbihAt } from './tasbih';

// The cards that come with a prayer's time and leave with it.

export type InvitationVerse = PlainVerse & { meaning: string; reference: string };
export type InvitationView = {
  kind: InvitationKind;
  window: WindowKey;
  heading: string;
  question: string;
  when: string;
  verse: InvitationVerse | null;
  line: string;
  quote: CompanionLine | null;
  notNow: string;
  /** What the card invites to: to open the verse on the card, to read on, to open the Quran, or to do a deed. */
  go: { does: 'open' | 'read' | 'quran' | 'do'; label: string };
};

export type TasbihRing = { phrase: string; count: number; of: number; full: boolean; current: boolean };
export type TasbihView = { window: WindowKey; heading: string; rings: TasbihRing[]; footer: string };

export type NightCardView = {
  heading: string;
  lead: string;
  leadReference: string;
  dua: { arabic: string; transliteration: string; meaning: string; reference: string };
  reading: { label: string; value: string; surah: number; ayah: number };
};

export type IftarLineView = {
  heading: string;
  arabic: string;
  name: string;
  line: string;
  reference: string;
};

type InvitationOptions = {
  /** The user has opened the verse behind the morning's question before its time. */
  verseOpened?: boolean;
  fastPaused?: boolean;
};

export function invitationView(
  context: PrayerContext,
  settings: Settings,
  device: DeviceRecords,
  i18n: I18n,
  { verseOpened = false, fastPaused = false }: InvitationOptions = {},
): InvitationView | null {
  const invitation = invitationAt(context, settings, device);
  if (!invitation) return null;
  const { t } = i18n;
  const { kind, window, thought, heading } = invitation;
  const blank = { kind, window, question: '', when: '', verse: null, line: '', quote: null };
  const card = { ...blank, notNow: t('companion.notNow') };
  const go = (label: string) => t('companion.go', { label });

  if (kind === 'deed') {
    const isFasting = !fastPaused && inRamadan(context.at, settings);
    return {
      ...card,
      heading: t('companion.deed.heading'),
      line: t(isFasting ? 'companion.deed.line.ramadan' : 'companion.deed.line'),
      quote: hadithLine('deed', i18n),
      go: { does: 'do', label: t('companion.deed.do') },
    };
  }
  if (kind === 'tenVerses' || !thought) {
    return {
      ...card,
      heading: t('companion.ten.heading'),
      quote: hadithLine('tenVerses', i18n),
      go: { does: 'quran', label: go(t('companion.ten.open')) },
    };
  }
  const { question } = thought;
  if (kind === 'question' && !verseOpened) {
    return {
      ...card,
      heading: heading ? t('companion.question.heading') : '',
      question,
      when: t('companion.question.when', { time: i18n.time(context.today.dhuhr) }),
      go: { does: 'open', label: t('companion.question.open') },
    };
  }
  return {
    ...card,
    heading: t(kind === 'question' ? 'companion.question.verse' : 'companion.verse.heading'),
    // Some verses are a question as a whole.
    question: question === thought.meaning ? '' : question,
    verse: thoughtVerse(thought, i18n),
    go: { does: 'read', label: go(t('companion.readOn')) },
  };
}

export function tasbihView(
  context: PrayerContext,
  settings: Settings,
  device: DeviceRecords,
  i18n: I18n,
): TasbihView | null {
  const tasbih = tasbihAt(context, settings, device);
  if (!tasbih) return null;
  const { window, prayer, counts, of } = tasbih;
  const { phrases, source } = COMPANION.tasbih;
  const current = counts.findIndex((count, ring) => count < of[ring]);
  const footer = i18n.t(current < 0 ? 'tasbih.done' : 'tasbih.tap');
  return {
    window,
    heading: i18n.t('tasbih.heading', { prayer: i18n.prayer(prayer) }),
    rings: counts.map((count, ring) => ({
      phrase: phrases[ring],
      count,
      of: of[ring],
      full: count >= of[ring],
      current: ring === current,
    })),
    footer: `${footer} · ${hadithReference(source)}`,
  };
}

/** On the last ten nights of Ramadan. */
export function nightCardView(context: PrayerContext, settings: Settings, i18n: I18n): NightCardView | null {
  const last = lastTenNightAt(context, settings);
  if (!last) return null;
  const { t, number, ordinal } = i18n;
  const { night, odd } = last;
  const { qadrDua, nightReading, lastTenReferences } = COMPANION;
  const { surah, from, to } = nightReading.verse;
  return {
    heading: t('night.heading', { nth: `${number(night)}${ordinal(night)}` }),
    lead: t(odd ? 'night.lead.odd' : 'night.lead.even'),
    leadReference: lastTenReferences.hadith.map(hadithReference).join(' · '),
    dua: {
      arabic: qadrDua.arabic,
      transliteration: qadrDua.transliteration,
      meaning: qadrDua.meaning,
      reference: hadithReference(qadrDua.source),
    },
    reading: {
      label: t('night.reading'),
      value: t('night.reading.value', {
        surah: SURAHS[surah - 1].name,
        ayahs: i18n.count('ayah', to - from + 1),
      }),
      surah,
      ayah: from,
    },
  };
}

/** The words before eating, around iftar. */
export function iftarLineView(
  context: PrayerContext,
  settings: Settings,
  person: PersonRecords,
  i18n: I18n,
): IftarLineView | null {
  if (!iftarLineAt(context, settings, person)) return null;
  const { t } = i18n;
  const ahead = Number(context.today.maghrib) - Number(context.at);
  const { arabic, sources } = COMPANION.bismillah;
  return {
    heading: ahead > 0 ? t('ramadan.iftarIn', { duration: i18n.duration(ahead) }) : t('season.iftar'),
    arabic,
    name: t('iftar.name'),
    line: t('iftar.line'),
    reference: sources.map(hadithReference).join(' · '),
  };
}

export const thoughtVerse = ({ verse, arabic, meaning }: Thought, i18n: I18n): InvitationVerse => ({
  ...verse,
  arabic: [withoutRubAlHizb(arabic)],
  meaning,
  reference: verseReference(verse, i18n),
});
