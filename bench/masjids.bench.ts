import { readFileSync } from 'node:fs';
import { fullSettings } from '../core/document/sample';
import { type MasjidPack, parseMasjidPack } from '../core/masjid/directory';
import { originOf } from '../core/masjid/distance';
import { nearView } from '../core/masjid/near-view';
import { yoursView } from '../core/masjid/your-masjids-view';
import { createI18n } from '../core/text/i18n';
import { figure, quickest } from './figure';

const text = readFileSync('data/built/packs/masjids/v1/index.json', 'utf8');
const open = () => parseMasjidPack(JSON.parse(text)) as MasjidPack;
figure('the directory opens', quickest(open), 'ms', 200);

const pack = open();
figure('its masjids', pack.rows.length, 'masjids', Number.POSITIVE_INFINITY, 20_000);

const i18n = createI18n();
const settings = fullSettings();
const now = new Date('2026-03-06T10:00:00Z');
const origin = originOf(null, settings);
for (const query of ['', 'm', 'ma', 'masjid an noor', 'noor london', 'zzz']) {
  const key = () => nearView(now, settings, i18n, pack, origin, { query, on: [] });
  figure(`"${query}" in the search`, quickest(key), 'ms', 10);
}
// New settings have no cached iqamahs yet, as at the start of each minute.
figure(
  'twenty-two masjids and their next iqamah',
  quickest(() => yoursView(now, { ...settings }, i18n, pack, origin)),
  'ms',
  50,
);
