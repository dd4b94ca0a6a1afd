import type { Settings } from '@/core/document/document';
import type { PersonRecords } from '@/core/document/records';
import type { CompanionLevel } from '@/core/document/terms';
import { reckoningOf } from '@/core/masjid/reckoning';
import { todayAt } from '@/core/prayer/civil-date';
import type { I18n } from '@/core/text/i18n';
import { fastQuestion } from './fast-count';
import { levelQuestion } from './level';
import { type CompanionLine, hadithLine, type QuestionChoice } from './lines';
import { hijriOn } from './ramadan';
import { levelChoices } from './settings-view';
import { shawwalQuestion } from './shawwal';

// The companion's three questions, one at a time. Each is asked once: to close it is an answer too.

/** How many days people greet each other with Eid. */
const GREETING_DAYS = 3;

export type QuestionAnswer = 'yes' | 'no' | CompanionLevel;

export type CompanionQuestion = {
  kind: 'fasting' | 'level' | 'shawwal';
  /** Tells it from the same question of another year. */
  key: string;
  title: string;
  lead: string;
  hint: string;
  line: CompanionLine | null;
  ask: string;
  choices: QuestionChoice<QuestionAnswer>[];
  note: string;
  /** The answer to save if the user closes the question. */
  answerWhenClosed: QuestionAnswer;
  /** The Hijri year that it asks about. */
  year: number | null;
};

/** The question to ask now, leaving out those in `putAway`. */
export function companionQuestion(
  now: Date,
  settings: Settings,
  person: PersonRecords,
  i18n: I18n,
  putAway: readonly string[] = [],
): CompanionQuestion | null {
  const inOrder = [
    () => fastQuestionNow(now, settings, i18n),
    () => levelQuestionNow(now, settings, person, i18n),
    () => shawwalQuestionNow(now, settings, i18n),
  ];
  for (const questionOf of inOrder) {
    const question = questionOf();
    if (question && !putAway.includes(question.key)) return question;
  }
  return null;
}

export function withAnswer(
  settings: Settings,
  { kind, year }: Pick<CompanionQuestion, 'kind' | 'year'>,
  answer: QuestionAnswer,
): Settings {
  if (kind === 'level') {
    return { ...settings, companion: { level: answer as CompanionLevel, asked: true } };
  }
  return { ...settings, [kind]: { optIn: answer === 'yes', askedYear: year } };
}

function fastQuestionNow(now: Date, settings: Settings, { t }: I18n): CompanionQuestion | null {
  const question = fastQuestion(now, settings);
  if (!question) return null;
  const { year, eve } = question;
  return {
    kind: 'fasting',
    key: `fasting:${year}`,
    year,
    answerWhenClosed: 'no',
    title: t('fast.ask.title'),
    lead: t(eve ? 'fast.ask.lead.eve' : 'fast.ask.lead'),
    hint: t('fast.ask.hint'),
    line: null,
    ask: '',
    choices: [
      { value: 'yes', label: t('fast.ask.yes'), help: t('fast.ask.yes.help'), selected: false },
      { value: 'no', label: t('fast.ask.no'), selected: false },
    ],
    note: '',
  };
}

function levelQuestionNow(
  now: Date,
  settings: Settings,
  person: PersonRecords,
  i18n: I18n,
): CompanionQuestion | null {
  const question = levelQuestion(now, settings, person);
  if (!question) return null;
  const { t } = i18n;
  const { when, preselect } = question;
  return {
    kind: 'level',
    key: 'level',
    year: null,
    answerWhenClosed: preselect,
    title: t(when === 'year' ? 'companion.level.title' : 'companion.level.title.ramadan'),
    lead: t(when === 'eve' ? 'companion.level.lead.eve' : 'companion.level.lead'),
    hint: '',
    line: null,
    ask: '',
    choices: levelChoices(preselect, i18n),
    note: t('companion.level.note'),
  };
}

function shawwalQuestionNow(now: Date, settings: Settings, i18n: I18n): CompanionQuestion | null {
  const question = shawwalQuestion(now, settings);
  if (!question) return null;
  const { t } = i18n;
  const { year } = question;
  const isEid = hijriOn(todayAt(now, settings), reckoningOf(settings)).day <= GREETING_DAYS;
  return {
    kind: 'shawwal',
    key: `shawwal:${year}`,
    year,
    answerWhenClosed: 'no',
    title: t('shawwal.ask.title'),
    lead: t(isEid ? 'shawwal.ask.lead' : 'shawwal.ask.lead.later'),
    hint: '',
    line: hadithLine('shawwal', i18n),
    ask: t('shawwal.ask.question'),
    choices: [
      { value: 'yes', label: t('shawwal.ask.yes'), help: t('shawwal.ask.yes.help'), selected: false },
      { value: 'no', label: t('shawwal.ask.no'), selected: false },
    ],
    note: t('shawwal.ask.note'),
  };
}
