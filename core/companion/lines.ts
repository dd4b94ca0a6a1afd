import { verseReference } from '@/core/quran/reference';
import type { I18n } from '@/core/text/i18n';
import { COMPANION, type HadithSource } from './content';

/** A quoted line with its source under it. */
export type CompanionLine = { text: string; reference: string };

/** One answer among several. */
export type QuestionChoice<Value> = { value: Value; label: string; help?: string; selected: boolean };

/** One of the lines on fasting, in turn. Any whole number picks one. */
export function fastLine(turn: number, i18n: I18n): CompanionLine {
  const { fastLines } = COMPANION;
  const { text, isCut, verse } = fastLines[((turn % fastLines.length) + fastLines.length) % fastLines.length];
  const isWhole = !isCut || /[.!?]$/.test(text);
  return {
    text: i18n.t(isWhole ? 'companion.quote' : 'companion.quote.cut', { text }),
    reference: verseReference(verse, i18n),
  };
}

export function hadithLine(which: keyof typeof COMPANION.hadithLines, { t }: I18n): CompanionLine {
  const { text, source } = COMPANION.hadithLines[which];
  return { text: t('companion.quote', { text }), reference: hadithReference(source) };
}

/** The source of a hadith, with its grade if its book is graded one by one. */
export function hadithReference({ ref, caseByCase, grades: [first] }: HadithSource): string {
  return caseByCase && first ? `${ref} · ${first.grade.toLowerCase()} (${first.name})` : ref;
}
