import { KEYS, publicHalf } from '../tools/keys.mjs';

/** The public keys that the app trusts. Without a key it refuses that kind of content from a server. */
export function documents() {
  return { 'keys.json': Object.fromEntries(KEYS.map((name) => [name, known(name)])) };
}

function known(name) {
  try {
    return publicHalf(name);
  } catch (error) {
    console.warn(`No ${name} key: ${error.message}`);
    return '';
  }
}
