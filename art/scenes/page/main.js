// What art/render.mjs calls in the page.
import { pictures } from '../places/index.js';
import { paintCosmos } from './cosmos.js';
import { openGl } from './gl.js';
import { paintLand } from './land.js';
import { proof } from './preview.js';

/** The pictures travel with the app, so each keeps to this size. */
const MOST_BYTES = 345 * 1024;

const canvas = document.getElementById('picture');

window.prepare = (size) => {
  Object.assign(canvas, size);
  openGl(canvas);
  return pictures().map(({ name }) => name);
};

window.paint = async (name, options) => {
  const picture = pictures().find((each) => each.name === name);
  const paint = picture.cosmos ? paintCosmos : paintLand;
  await paint(picture, { width: canvas.width, height: canvas.height, ...options });
  return base64(await (options.proof ? proof(canvas) : jpeg(options.columns)));
};

async function jpeg([from, to] = [0, canvas.width], quality = 0.82) {
  const sheet = new OffscreenCanvas(to - from, canvas.height);
  sheet.getContext('2d').drawImage(canvas, -from, 0);
  const blob = await sheet.convertToBlob({ type: 'image/jpeg', quality });
  return blob.size <= MOST_BYTES || quality < 0.5 ? blob : jpeg([from, to], quality - 0.04);
}

const base64 = (blob) =>
  new Promise((done) => {
    const reader = new FileReader();
    reader.onload = () => done(reader.result.split(',')[1]);
    reader.readAsDataURL(blob);
  });
