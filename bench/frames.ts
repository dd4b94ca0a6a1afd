import type { Page } from '@playwright/test';

const ROUNDS = 4;

/** Frames a second during a movement: the best of several runs, since other work only slows them. */
export async function framesOf(page: Page, move: (page: Page) => Promise<void>) {
  const rates: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    await page.evaluate(`{
      const frames = (window.frames = []);
      const note = (at) => frames.push(at) && frames === window.frames && requestAnimationFrame(note);
      requestAnimationFrame(note);
    }`);
    await move(page);
    const frames: number[] = await page.evaluate(
      '{ const { frames } = window; window.frames = null; frames }',
    );
    rates.push(((frames.length - 1) * 1000) / (frames[frames.length - 1] - frames[0]));
    await new Promise((done) => setTimeout(done, 600));
  }
  return Math.max(...rates);
}
