/** Draws screens as a phone shows them. `tools/look.mjs` runs it. */
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { SETTINGS_KEY } from '@/core/document/split-store';
import { startServer } from '@/services/server';
import { LONDONER, now } from '../kit';
import { startPhone } from './phone';

const { values, positionals } = parseArgs({
  args: process.argv.slice(2),
  allowPositionals: true,
  options: {
    size: { type: 'string', default: '390x844' },
    text: { type: 'string', default: '1' },
    out: { type: 'string', default: 'test-results/look' },
  },
});

async function look() {
  const { address: services } = await startServer({ now });
  const [width, height] = values.size.split('x').map(Number);
  const stored = { [SETTINGS_KEY]: LONDONER, 'velmo.hint.deck': '1' };
  const phone = await startPhone({ services, stored, size: [width, height], textSize: Number(values.text) });
  mkdirSync(values.out, { recursive: true });
  await phone.see('Maghrib');
  for (const screen of positionals.length > 0 ? positionals : ['']) {
    await phone.show(screen);
    const file = join(values.out, `${screen.replace(/[^\w-]+/g, '-') || 'home'}.png`);
    await phone.draw(file);
    console.log(file);
  }
  for (const problem of phone.problems) console.error(problem);
}

look().then(
  () => process.exit(),
  ({ message }) => {
    console.error(message);
    process.exit(1);
  },
);
