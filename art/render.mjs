// Draws the pictures behind the stage: node art/render.mjs [lake-mosque | lake-mosque-fajr …]; see art/README.md.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { chromium } from '@playwright/test';
import { findChromium } from '../tools/chromium.mjs';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    upright: { type: 'boolean', default: false },
    size: { type: 'string' },
    samples: { type: 'string', default: '10' },
    out: { type: 'string' },
    proof: { type: 'boolean', default: false },
    gl: { type: 'string', default: 'mesa' },
  },
});

/** What a phone held upright shows of a picture, as shares of its width; src/stage/place-images.ts knows them too. */
const UPRIGHT = [0.33, 0.75];
const size = values.size ?? (values.upright ? '3840x2160' : '1920x1080');
const out = values.out ?? (values.upright ? 'src/assets/scenes/upright' : 'src/assets/scenes');

/** Neither needs a graphics card; Mesa's renderer is two to three times faster than Chromium's own. */
const RENDERERS = {
  mesa: ['--use-gl=angle', '--use-angle=gl-egl'],
  swiftshader: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader'],
};

const browser = await chromium.launch({
  executablePath: findChromium(),
  args: ['--ignore-gpu-blocklist', '--disable-gpu-watchdog', ...RENDERERS[values.gl]],
  ignoreDefaultArgs: ['--enable-unsafe-swiftshader', '--disable-gpu'],
  env: { ...process.env, LIBGL_ALWAYS_SOFTWARE: '1' },
});
try {
  const page = await browser.newPage();
  page.on('pageerror', (error) => console.error(error.message));
  await page.route('**/*', serve);
  await page.goto('http://localhost/page/index.html');

  const [width, height] = size.split('x').map(Number);
  const all = await page.evaluate((canvas) => window.prepare(canvas), { width, height });
  const names = all.filter(
    (name) =>
      positionals.length === 0 || positionals.some((asked) => name === asked || name.startsWith(`${asked}-`)),
  );
  if (names.length === 0) throw new Error(`There is no picture called ${positionals.join(', ')}`);

  mkdirSync(out, { recursive: true });
  const options = {
    samples: Number(values.samples),
    proof: values.proof,
    columns: values.upright ? UPRIGHT.map((share) => Math.round(share * width)) : undefined,
  };
  for (const name of names) {
    const picture = await page.evaluate(([each, how]) => window.paint(each, how), [name, options]);
    const file = join(out, `${name}.${values.proof ? 'png' : 'jpg'}`);
    writeFileSync(file, Buffer.from(picture, 'base64'));
    console.log(file);
  }
} finally {
  await browser.close();
}

/** The page's own files, and under /modules/ those of installed packages. */
function serve(route) {
  const { pathname } = new URL(route.request().url());
  const file = pathname.startsWith('/modules/')
    ? new URL(`../node_modules/${pathname.slice('/modules/'.length)}`, import.meta.url)
    : new URL(`scenes${pathname}`, import.meta.url);
  try {
    const contentType = pathname.endsWith('.js') ? 'text/javascript' : undefined;
    return route.fulfill({ body: readFileSync(file), contentType });
  } catch {
    return route.fulfill({ status: 404 });
  }
}
