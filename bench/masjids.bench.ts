import { readFileSync } from 'node:fs';
import { type MasjidPack, parseMasjidPack } from '../core/masjid/directory';
import { nearMasjidList } from '../core/masjid/near-list';
import { figure, quickest } from './figure';

const text = readFileSync('data/built/packs/masjids/v1/index.json', 'utf8');

const open = () => parseMasjidPack(JSON.parse(text)) as MasjidPack;
figure('the directory opens', quickest(open, 10), 'ms', 200);

const pack = open();
figure('its masjids', pack.masjids.length, 'masjids', Number.POSITIVE_INFINITY, 20_000);

const london = { lat: 51.507, lng: -0.128 };
for (const origin of [london, null]) {
  for (const query of ['', 'm', 'ma', 'masjid an noor', 'noor london', 'zzz']) {
    const ask = { query, origin, on: [], skip: () => false, shiaMethod: false };
    const name = `"${query}" ${origin ? 'from London' : 'from nowhere'}`;
    figure(
      name,
      quickest(() => nearMasjidList(pack, ask)),
      'ms',
      10,
    );
  }
}
