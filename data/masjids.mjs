// Makes a directory of invented masjids around real cities, to try the app with. A directory of real masjids has the
// same form.
import assert from 'node:assert/strict';
import { gzipSync } from 'node:zlib';
import { documents as cityDocuments } from './cities.mjs';

const COUNT = 20_000;
const PEOPLE_PER_MASJID = 60_000;
const KM_PER_DEGREE = 111;

const VIRTUES = [
  ...['An-Noor', 'Al-Huda', 'Ar-Rahmah', 'As-Salam', 'At-Taqwa', 'Al-Ihsan', 'As-Sabr', 'Al-Falah'],
  ...['Ash-Shukr', 'Al-Amanah', 'At-Tawbah', 'Al-Barakah', 'Al-Hikmah', 'As-Sakinah', 'Al-Wafa', 'Al-Fajr'],
];
const STREETS = [
  ...['Orchard', 'Lantern', 'Harbour', 'Cedar', 'Market', 'Garden', 'River', 'Mill', 'Station', 'Meadow'],
  ...['Fountain', 'Almond', 'Bridge', 'Palm', 'Well', 'Olive', 'Saddler', 'Potter', 'Weaver', 'Quarry'],
];
const NAMES = [
  ({ virtue }) => `Masjid ${virtue}`,
  ({ street }) => `${street} Road Masjid`,
  ({ virtue }) => `${virtue} Islamic Centre`,
  ({ virtue, street }) => `Masjid ${virtue}, ${street} Lane`,
  ({ street }) => `${street} Street Musalla`,
];
const FACILITIES = [...'sreapwkhjnfc'];
const JUMUAH = [
  ...[[780], [795], [810], [780, 840], [765, 825], [750, 800, 850]],
  [], // unknown
];
const SHIA = ['IR', 'IQ', 'AZ', 'BH', 'LB'];

export function documents() {
  const { tz, cities } = cityDocuments()['cities.json'];
  const random = seeded(1447);
  const pick = (list) => list[Math.floor(random() * list.length)];
  const taken = new Set();
  const rows = [];
  for (const [city, region, country, lat, lng, zone, people] of cities) {
    const share = people / PEOPLE_PER_MASJID;
    const radius = 1 + Math.sqrt(share) * 1.2;
    for (let n = Math.max(1, Math.round(Math.sqrt(share))); n > 0 && rows.length < COUNT; n -= 1) {
      const name = pick(NAMES)({ virtue: pick(VIRTUES), street: pick(STREETS) });
      const id = free(taken, slug(`${name} ${city}`));
      const [away, toward] = [radius * Math.sqrt(random()), random() * 2 * Math.PI];
      const east = (away * Math.sin(toward)) / (KM_PER_DEGREE * Math.cos((lat * Math.PI) / 180));
      const known = random() < 0.97;
      const hasSite = random() < 0.9;
      rows.push([
        id,
        name,
        known ? rounded(lat + (away * Math.cos(toward)) / KM_PER_DEGREE) : null,
        known ? rounded(lng + east) : null,
        ...[city, region, country],
        hasSite ? `https://${id}.example` : '',
        FACILITIES.filter(() => random() < 0.35).join(''),
        pick(JUMUAH),
        hasSite && random() < 0.85 ? 1 : 0,
        null,
        SHIA.includes(country) && random() < 0.6 ? 'shia' : pick(TRADITIONS),
        name.endsWith('Musalla') ? 'musalla' : null,
        tz[zone],
      ]);
    }
  }
  assert.equal(rows.length, COUNT);
  const pack = {
    version: 1,
    generatedAt: '2026-01-15T00:00:00.000Z',
    counts: { masjids: COUNT },
    licences: [
      'Invented masjids, to try the app with',
      'Cities: GeoNames (https://www.geonames.org), CC BY 4.0',
    ],
    masjids: rows,
  };
  const text = Buffer.from(JSON.stringify(pack));
  return { 'packs/masjids/v1/index.json': text, 'packs/masjids/v1/index.json.gz': gzipSync(text) };
}

/** One in forty belongs to a smaller community. */
const TRADITIONS = [...Array(117).fill('sunni'), 'ahmadiyya', 'ismaili', 'bohra'];

/** Random numbers that are the same in each run. */
function seeded(state) {
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

const slug = (text) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')
    .slice(0, 55);

function free(taken, wanted) {
  let id = wanted;
  for (let n = 2; taken.has(id); n += 1) id = `${wanted}-${n}`;
  taken.add(id);
  return id;
}

const rounded = (degrees) => Math.round(degrees * 100_000) / 100_000;
