import { textsOf, type View } from './view';

/** A letter's width, as a share of the text's size. On a phone it depends on the font. */
const LETTER = 0.5;
const STANDARD_SIZE = 14;

/** Breaks a text into lines. Returns their words with the size of all of them, which is `room` wide at most. */
export function breakLines(view: View, room: number) {
  const { numberOfLines, lineHeight } = view.props;
  const size = sizeOf(view) ?? STANDARD_SIZE;
  const most = room / (size * LETTER);
  const lines = textsOf(view)
    .join('')
    .split('\n')
    .flatMap((paragraph) => {
      const broken = [''];
      for (const word of paragraph.split(/(?<= )/)) {
        const line = broken[broken.length - 1];
        if (line && line.length + word.trimEnd().length > most) broken.push(word);
        else broken[broken.length - 1] = line + word;
      }
      return broken;
    });
  const longest = Math.max(...lines.map((line) => line.trimEnd().length));
  const count = Math.min(lines.length, Number(numberOfLines) || lines.length);
  const width = Math.min(room, longest * size * LETTER);
  const height = count * Number(lineHeight ?? 1.2 * size);
  return { lines: lines.slice(0, count), size: [width, height] as [number, number] };
}

const sizeOf = ({ props, children }: View): number | undefined =>
  (props.fontSize as number | undefined) ?? children.map(sizeOf).find(Boolean);
