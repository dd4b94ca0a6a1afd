import { expect, test } from 'vitest';
import { FALAK } from '@/core/stage/falak/render';
import { FALAK_TABLET } from '@/core/stage/falak/renders';
import { falakComposed } from './falak-composed';

const screen = (width: number, height: number) => ({
  width,
  height,
  insets: { top: 0, right: 0, bottom: 0, left: 0 },
  topBar: 0,
});
const words = { block: 200, list: 0, arcTimes: 60 };

test('the texts are below an upright picture, on the arc or beside a wide one, or hidden', () => {
  const upright = screen(540, 1000);
  expect(falakComposed(upright, FALAK, 'dial', words)).toEqual({
    scale: 0.5,
    left: 0,
    top: -167.5,
    words: { kind: 'under', x: 16, y: 541, w: 508, maxH: 445, list: null },
  });
  expect(falakComposed(upright, FALAK, 'window', words)?.words).toMatchObject({ y: 541.5 });
  expect(falakComposed(upright, FALAK, 'dial', { ...words, block: 446 })).toBeNull();

  const wide = screen(1280, 800);
  expect(falakComposed(wide, FALAK_TABLET, 'dial', words)?.words).toEqual({
    kind: 'wings',
    left: { x: 52, y: 220, w: 195, h: 566 },
    right: { x: 1044, y: 220, w: 190, h: 566 },
  });
  const arc = falakComposed(wide, FALAK_TABLET, 'window', words)?.words;
  expect(arc).toMatchObject({ kind: 'arc', apex: { x: 640, y: 505 } });
  expect(falakComposed(screen(1280, 540), FALAK_TABLET, 'dial', words)).toBeNull();
});
