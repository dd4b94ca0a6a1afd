// The rules of tajweed and their colours, and how the layer "ar-tajweed" marks them: "{", a letter for the rule, the
// letters that it covers, "}". `tajweedWords` gives the words of an ayah ready to be drawn in their colours.

/** In the order of the legend. */
export const TAJWEED_GROUPS = [
  'silent',
  'madd2',
  'madd246',
  'madd45',
  'madd6',
  'qalqalah',
  'ikhfa',
  'iqlab',
  'idgham',
  'ghunnah',
] as const;
export type TajweedGroup = (typeof TAJWEED_GROUPS)[number];

/** The first is written as "a", the last as "q". */
export const TAJWEED_RULES: readonly { rule: string; group: TajweedGroup }[] = [
  { rule: 'ham_wasl', group: 'silent' },
  { rule: 'laam_shamsiyah', group: 'silent' },
  { rule: 'madda_normal', group: 'madd2' },
  { rule: 'madda_permissible', group: 'madd246' },
  { rule: 'madda_necessary', group: 'madd6' },
  { rule: 'madda_obligatory', group: 'madd45' },
  { rule: 'idgham_wo_ghunnah', group: 'idgham' },
  { rule: 'slnt', group: 'silent' },
  { rule: 'ghunnah', group: 'ghunnah' },
  { rule: 'qalaqah', group: 'qalqalah' },
  { rule: 'ikhafa', group: 'ikhfa' },
  { rule: 'ikhafa_shafawi', group: 'ikhfa' },
  { rule: 'idgham_ghunnah', group: 'idgham' },
  { rule: 'idgham_shafawi', group: 'idgham' },
  { rule: 'iqlab', group: 'iqlab' },
  { rule: 'idgham_mutajanisayn', group: 'silent' },
  { rule: 'idgham_mutaqaribayn', group: 'silent' },
];

export const groupOf = (letter: string): TajweedGroup | null =>
  TAJWEED_RULES[letter.charCodeAt(0) - 97]?.group ?? null;

export type TajweedRun = { text: string; group: TajweedGroup | null };

/** The pieces of a marked text, each of one colour, with their letters still joined. */
export function tajweedRuns(markup: string): TajweedRun[] {
  const runs: TajweedRun[] = [];
  for (const [piece, marked] of markup.matchAll(/\{([^}]*)\}?|[^{]+/g)) {
    const text = marked === undefined ? piece : marked.slice(1);
    const group = marked ? groupOf(marked) : null;
    const last = runs.at(-1);
    // A vowel that lies on the last letter of the run before can't be drawn apart from it.
    const marks = last ? (LEADING_MARKS.exec(text)?.[0] ?? '') : '';
    if (last) last.text += marks;
    if (text.length > marks.length) runs.push({ text: text.slice(marks.length), group });
  }
  for (const [at, run] of runs.entries()) {
    const next = runs[at + 1];
    if (!next || !joinsOn(run.text) || !JOINING.test(next.text)) continue;
    run.text += JOINER;
    next.text = JOINER + next.text;
  }
  return runs;
}

/** The same by words: the nth word of the marked text is the nth of the plain one. */
export function tajweedWords(markup: string): TajweedRun[][] {
  const words: TajweedRun[][] = [[]];
  for (const { text, group } of tajweedRuns(markup))
    for (const [at, piece] of text.split(' ').entries()) {
      if (at > 0) words.push([]);
      if (piece) words.at(-1)?.push({ text: piece, group });
    }
  return words;
}

export const tajweedPlain = (markup: string) =>
  markup.includes('{') ? markup.replace(/\{.?|\}/g, '') : markup;

const JOINER = '\u200d';
const MARKS =
  '\\u0610-\\u061a\\u064b-\\u065f\\u0670\\u06d6-\\u06dc\\u06df-\\u06e4\\u06e7\\u06e8\\u06ea-\\u06ed\\u08d3-\\u08ff';
const LEADING_MARKS = new RegExp(`^[${MARKS}]+`);
const LAST_LETTER = new RegExp(`([^${MARKS}])[${MARKS}]*$`);
/** Letters that join the one before them; all but the hamza do. */
const JOINING = /^(?![\u0621\u0674])[\u0620-\u064a\u066e-\u06d3\u06d5\u06fa-\u06fc\u06ff]/;
/** Those of them that don't join the one after them. */
const ENDING =
  /[\u0622-\u0625\u0627\u0629\u062f-\u0632\u0648\u0671-\u0673\u0675-\u0677\u0688\u0691\u0698\u06c0\u06c3\u06cb\u06d2\u06d3\u06d5]/;

function joinsOn(text: string): boolean {
  const letter = LAST_LETTER.exec(text)?.[1] ?? '';
  return JOINING.test(letter) && !ENDING.test(letter);
}
