import { createHmac } from 'node:crypto';
import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { migrateSettings } from '@/core/document/migrate';
import { mayCheckin } from '@/core/other-devices/tv-checkin';
import { RemoteHost } from '@/core/other-devices/tv-host';
import { applyPatch } from '@/core/other-devices/tv-patches';
import { fakeAudio } from '@/core/player/fake-audio';
import { buildSections } from '@/core/settings/sections';
import { createI18n } from '@/core/text/i18n';
import { tvLines } from './home-lines';
import { LanLink, type OpenSocket, parseTvMessage } from './lan-link';
import { createMailbox } from './mailbox';
import { type RemoteMessage, sendErrorKey, type TvState, tvCapabilities, tvTakesCommand } from './messages';
import { broadcastOf, isHomeAddress, newIdentity, pairingUri, parsePairingUri } from './pairing';
import { SEND_SECTIONS, withSections } from './patches';
import { seal, settingsRevision, unseal } from './seal';
import { changedPaths, type SentChange, sentMark, settleSent, waitingChanges } from './sent-changes';
import { tvRowsContext, tvShortList } from './settings-rows';
import { NO_CONTACT, seenOnPhoneClock, seenWhen, tvLine, tvTone } from './status';

const NOW = Date.UTC(2027, 0, 10, 12);
const HOURS = 3_600_000;
const identity = newIdentity((bytes) => 'ab'.repeat(bytes), 'Living room', NOW);
const pairing = { ...identity, ip: '', mac: '', pairedAt: '' };

test('a TV’s link is read as it was written, and any other is refused', () => {
  const link = pairingUri(identity, '192.168.1.20', 'AA:BB:CC:DD:EE:FF');
  expect(parsePairingUri(` ${link} `, new Date(NOW))).toMatchObject({
    tv: identity.tv,
    secret: identity.secret,
    name: 'Living room',
    ip: '192.168.1.20',
    mac: 'aa:bb:cc:dd:ee:ff',
  });
  const bad = [
    link.toUpperCase(),
    link.replace('v=1', 'v=2'),
    link.replace('abab', 'ABAB'),
    `${link}%`,
    'velmo://pair',
  ];
  for (const text of bad) expect(parsePairingUri(text, new Date(NOW))).toBeNull();
  const named = newIdentity((bytes) => 'cd'.repeat(bytes), `${'x'.repeat(39)}🕌`, NOW);
  expect(parsePairingUri(pairingUri(named), new Date(NOW))?.name).toBe('x'.repeat(39));
  const checkins = [0, 15 * 60_000, 15 * 60_000 + 1].map((ms) => mayCheckin(named, NOW + ms));
  expect(checkins).toEqual([true, true, false]);
  expect(mayCheckin({ ...named, awaiting: false }, NOW + HOURS)).toBe(true);
  expect(mayCheckin(null, NOW)).toBe(false);
  const from = (ip: string) => parsePairingUri(pairingUri(identity, ip), new Date(NOW))?.ip;
  expect(['8.8.8.8', '127.0.0.1'].map(from)).toEqual(['', '127.0.0.1']);
  expect(['10.0.0.1', '172.31.255.255', '192.168.1.37'].every(isHomeAddress)).toBe(true);
  expect(['172.32.0.1', '8.8.8.8', '10.0.0.256', '10.0.0.1.2', ''].some(isHomeAddress)).toBe(false);
  expect(['192.168.1.37', ''].map(broadcastOf)).toEqual(['192.168.1.255', '255.255.255.255']);
});

test('a message is signed by the standard, and opened only once, in time, and with the right pairing', () => {
  const envelope = seal(pairing, { type: 'hello' }, NOW);
  const text = `${envelope.tv}|${envelope.id}|${NOW}|{"type":"hello"}`;
  expect(envelope.sig).toBe(createHmac('sha256', identity.secret).update(text).digest('hex'));

  expect(settingsRevision({ a: 1 })).toBe('015abd7f5cc57a2d'); // as `sha256sum` has it

  const seen = new Set<string>();
  const open = (raw: unknown, now = NOW, key = pairing) => {
    const opened = unseal(key, raw, now, seen);
    return opened.ok ? 'ok' : opened.error;
  };
  expect(open({ ...envelope, sig: envelope.sig.toUpperCase() })).toBe('signature');
  expect(open({ ...envelope, body: '{"type":"state"}' })).toBe('signature');
  expect(open(envelope, NOW + 72 * HOURS + 1)).toBe('time');
  expect(open(envelope, NOW, { ...pairing, tv: 'other' })).toBe('tv');
  expect(open(JSON.stringify(envelope), NOW + 72 * HOURS)).toBe('ok');
  expect(open(envelope)).toBe('replay');
  expect(['', null, '{', { ...envelope, v: 2 }].map((raw) => open(raw))).toEqual(Array(4).fill('shape'));
  for (let n = 0; n < 500; n += 1) open(seal(pairing, { type: 'hello' }, NOW));
  expect(open(envelope)).toBe('ok'); // forgotten by then
});

test('requests to the mailbox are signed, and only what the TV has signed is believed of its replies', async () => {
  const asked: string[] = [];
  const signed = (key: string, text: string) => createHmac('sha256', key).update(text).digest('hex');
  const key = signed(pairing.secret, `mailbox|${pairing.tv}`);
  let answer: { status: number; text: string } | null = null;
  const box = createMailbox(
    'https://x',
    async (address, { method, headers, body = '' }) => {
      const operation = address.split('/').pop();
      const sig = signed(key, `${operation}|${pairing.tv}|${NOW}|${body}`);
      expect(headers).toMatchObject({ 'x-velmo-at': String(NOW), 'x-velmo-sig': sig });
      asked.push(`${method} ${address}`);
      if (!answer) throw new Error('no network');
      return answer;
    },
    () => NOW,
  );
  const says = (status: number, body: unknown) => {
    answer = { status, text: typeof body === 'string' ? body : JSON.stringify(body) };
  };
  expect(await box.state(pairing)).toEqual({ error: 'offline' });
  says(410, { error: 'forgotten' });
  expect(await box.state(pairing)).toEqual({ error: 'forgotten' });
  says(500, '<html>');
  expect(await box.state(pairing)).toBeNull();
  expect(await box.send(pairing, { type: 'hello' })).toEqual({ ok: false, error: 'http 500' });
  expect(await box.cancel(pairing, 'a')).toBe(false);
  const result = seal(pairing, { type: 'result', to: 'a', ok: true }, NOW);
  const forged = { ...result, body: result.body.replace('"a"', '"b"') };
  says(200, { state: forged, results: [result, forged], queue: [{ id: 'c' }, 7], waiting: 1, seenAt: null });
  expect(await box.state(pairing)).toMatchObject({
    state: null,
    revision: null,
    queue: [{ id: 'c' }],
    results: [{ to: 'a', ok: true }],
    waiting: 1,
  });
  expect(new Set(asked)).toEqual(
    new Set(
      ['GET state', 'POST send', 'POST cancel'].map((each) =>
        each.replace(' ', ` https://x/remote/v1/tv/${pairing.tv}/`),
      ),
    ),
  );
});

test('at home the phone sends over the TV’s channel, and listens there to the TV alone', async () => {
  const { timers, now } = fakeAudio(() => 0);
  const opened: { address: string; on: Parameters<OpenSocket>[1] }[] = [];
  const frames: { method: string; params: { event: string; to: string; data: string } }[] = [];
  const heard: unknown[] = [];
  const link = new LanLink(
    { ...pairing, ip: '192.168.1.20' },
    {
      openSocket: (address, on) => {
        opened.push({ address, on });
        return { send: (text) => void frames.push(JSON.parse(text)), close: () => {} };
      },
      timers,
      now,
      onMessage: (saying) => void heard.push(saying),
      onConnectionChange: () => {},
    },
  );
  expect(await link.send({ type: 'hello' })).toMatchObject({ error: 'closed' });
  link.connect();
  link.connect();
  const [{ address, on }, ...more] = opened;
  expect(more).toEqual([]);
  expect(address).toBe('ws://192.168.1.20:8001/api/v2/channels/app.velmo.remote?name=VmVsbW9QaG9uZQ==');
  on.open();
  const sent = [link.send({ type: 'adhan', action: 'stop' }), link.send({ type: 'adhan', action: 'stop' })];
  expect(frames).toHaveLength(3); // after its hello
  const { method, params } = frames[1];
  expect([method, params.event, params.to]).toEqual(['ms.channel.emit', 'velmo', 'broadcast']);
  const { id, body } = JSON.parse(params.data);
  expect(body).toBe('{"type":"adhan","action":"stop"}');

  const says = (message: RemoteMessage, event = 'velmo') =>
    on.message(JSON.stringify({ event, data: seal(pairing, message, now()) }));
  on.message('nonsense');
  on.message(JSON.stringify({ event: 'velmo', data: params.data })); // its own words
  says({ type: 'result', to: id, ok: true }, 'ms.channel.connect');
  expect(heard).toEqual([]);
  says({ type: 'result', to: id, ok: false, error: 'refused' });
  says({ type: 'result', to: 'another phone’s', ok: true });
  expect(heard).toHaveLength(2);
  on.closed();
  expect(await Promise.all(sent)).toMatchObject([{ error: 'refused' }, { error: 'closed' }]);
});

test('a TV is offered its own rows; those of newer TVs only where its settings have them', () => {
  const context = { i18n: createI18n(), device: 'tv' as const, now: () => new Date(NOW), collections: [] };
  const none = () => {};
  const sections = buildSections(context, {
    openMasjid: none,
    openReadingPlan: none,
    openAdhanSound: none,
    testAdhan: none,
    testFajrAdhan: none,
  });
  const settings = defaultSettings();
  const { clock: _, ...display } = settings.display;
  const rows = (told: object) =>
    tvShortList(sections, settings, told).flatMap((group) => group.rows.map(({ id }) => id));
  expect(rows(settings)).toContain('clock');
  expect(rows({ ...settings, display })).toEqual(rows(settings).filter((id) => id !== 'clock'));
});

/** A TV with its settings, and what it was told to do. */
function tv() {
  const done: string[] = [];
  let settings: Settings = { ...defaultSettings(), setupComplete: true };
  const state = (): TvState => ({ settings, revision: settingsRevision(settings) });
  const host = new RemoteHost({
    identity: () => identity,
    state,
    settings: () => settings,
    save: (next) => {
      settings = next;
      return true;
    },
    command: (message) => {
      done.push(message.type);
      return message.type === 'screen' ? 'refused' : undefined;
    },
    now: () => NOW,
  });
  const notify = (message: RemoteMessage | { type: string }, id?: string) =>
    host.handle(seal(pairing, message as RemoteMessage, NOW, id)).map((answer) => {
      const opened = unseal(pairing, answer, NOW);
      return opened.ok ? (opened.body as { type: string; ok?: boolean; error?: string }) : null;
    });
  return { host, done, state, notify };
}

test('the TV obeys each command once, and reports the result', () => {
  const { host, done, state, notify } = tv();
  expect(notify({ type: 'hello' }).map((answer) => answer?.type)).toEqual(['state']);
  expect(notify({ type: 'quran', action: 'toggle' }, 'one')[0]).toMatchObject({
    type: 'result',
    ok: true,
    to: 'one',
  });
  expect(notify({ type: 'quran', action: 'toggle' }, 'one')).toEqual([]);
  expect(done).toEqual(['quran']);
  expect(notify({ type: 'screen', screen: 'home' })[0]).toMatchObject({ ok: false, error: 'refused' });
  expect(notify({ type: 'dance' })[0]).toMatchObject({ ok: false, error: 'unknown' });
  expect(host.handle('nonsense')).toEqual([]);

  const base = state().revision;
  const settings = { ...state().settings, school: 'shafii' } as Settings;
  const patch = seal(pairing, { type: 'patch', base, settings }, NOW);
  expect(host.peek(patch)).toMatchObject({ type: 'patch', settings: { school: 'shafii' } });
  expect(host.handle(patch)).toHaveLength(2);
  expect(host.peek(patch)).toBeNull(); // taken
  expect(host.peek(seal(pairing, { type: 'patch', base, settings }, NOW))).toEqual({ type: 'patch' }); // stale
  expect(state().settings.school).toBe('shafii');
  expect(notify({ type: 'patch', base, settings }).map((answer) => answer?.error ?? answer?.type)).toEqual([
    'stale',
    'state',
  ]);
});

test('a patch never completes a TV’s setup, and one without a whole place undoes it', () => {
  const fresh = defaultSettings();
  const patch = (now: Settings, settings: unknown) =>
    applyPatch(now, { base: settingsRevision(now), settings });
  expect(patch(fresh, { ...fresh, setupComplete: true })).toMatchObject({
    settings: { setupComplete: false },
  });
  const ready = { ...fresh, setupComplete: true };
  expect(patch(ready, { ...ready, setupComplete: false })).toMatchObject({
    settings: { setupComplete: true },
  });
  expect(patch(ready, { ...ready, location: { lat: 99, lng: 0 } })).toMatchObject({
    settings: { setupComplete: false },
  });
  for (const settings of [null, 7, 'x', undefined])
    expect(patch(ready, settings)).toEqual({ ok: false, error: 'invalid' });
});

test('sections are copied whole and nothing beside them; a private masjid stays on the phone', () => {
  const phone: Settings = { ...defaultSettings(), school: 'shafii', followLocation: true };
  const their: Settings = { ...defaultSettings(), followLocation: true };
  const sent = withSections(their, phone, ['prayer']);
  expect(changedPaths(their, sent).sort()).toEqual(['followLocation', 'school']);
  expect(their.school).toBe('hanafi');
});

test.each<[string, Partial<typeof NO_CONTACT>]>([
  ['never', {}],
  ['offline', { offline: true }],
  ['home', { via: 'lan' }],
  ['forgotten', { via: 'lan', forgotten: true }],
  ['away', { seenAt: new Date(NOW - 179_000).toISOString() }],
  ['away', { seenAt: new Date(NOW + 120_000).toISOString() }],
  ['off', { seenAt: new Date(NOW - 180_000).toISOString() }],
])('a TV is %s', (tone, status) => expect(tvTone({ ...NO_CONTACT, ...status }, new Date(NOW))).toBe(tone));

test('the mailbox’s clock may be another, and its times can be unreadable', () => {
  const [seen, later] = ['2026-05-10T10:00:00.000Z', '2026-05-10T10:05:00.000Z'];
  expect(seenOnPhoneClock(seen, later, Date.parse(later) + HOURS)).toBe('2026-05-10T11:00:00.000Z');
  expect(seenOnPhoneClock(seen, 'then', NOW)).toBe(seen);
  expect(seenOnPhoneClock('+275760-09-13T00:00:00Z', seen, NOW + HOURS * 1e6)).toBeNull();
  expect([null, 'then'].map((unreadable) => seenOnPhoneClock(unreadable, later, NOW))).toEqual([null, null]);
});

test('what was sent is settled by results, by the revision it led to, or by time', () => {
  const change = (id: string, more: Partial<SentChange> = {}): SentChange => ({
    id,
    what: '',
    waits: true,
    at: NOW,
    until: NOW + 24 * HOURS,
    status: 'waiting',
    ...more,
  });
  const sent = [
    change('a'),
    change('b', { revision: 'r2' }),
    change('c'),
    change('d'),
    change('e', { until: NOW }),
    change('f', { status: 'cancelled' }),
    change('g', { at: NOW - 25 * HOURS, until: NOW - 2 * HOURS }),
  ];
  const reading = { queue: [{ id: 'd' }], results: [{ to: 'a', ok: false, error: 'stale' }], revision: 'r2' };
  const settled = settleSent(sent, reading, NOW);
  expect(settled.map(({ id, status }) => `${id} ${status}`)).toEqual([
    ...['a failed', 'b done', 'c taken', 'd waiting', 'e gone', 'f cancelled'],
  ]);
  const now = change('h', { waits: false });
  expect(waitingChanges([...settled, now]).map(({ id }) => id)).toEqual(['d']);
  const marked = [change('x', { paths: ['adhan.enabled'] }), change('y', { paths: ['school'] })];
  expect(sentMark(marked, ['adhan.enabled.fajr'])?.id).toBe('x');
  expect(sentMark(marked, ['adhan.enabledX'])).toBeNull();
});

test('words for how long ago, for failures, and what an older TV can do', () => {
  const i18n = createI18n();
  const ago = (ms: number) => seenWhen(new Date(NOW - ms), new Date(NOW), i18n);
  expect(ago(119_000)).toBe('a moment ago');
  expect(ago(59 * 60_000)).toContain('59');
  expect(sendErrorKey('http 502')).toBe('tvs.failed.other');
  expect(sendErrorKey('constructor')).toBe('tvs.failed.other');
  const state = { settings: defaultSettings(), revision: '' };
  expect(tvCapabilities(state)).toHaveLength(4);
  expect(tvCapabilities({ ...state, capabilities: ['dance', 'catalog', 'patch'] })).toEqual([
    'patch',
    'catalog',
  ]);
  expect(tvTakesCommand(null, { type: 'adhan', action: 'test' })).toBe(false);
  expect(tvTakesCommand(null, { type: 'adhan', action: 'stop' })).toBe(true);
});

test('a TV that tells its state with any part missing or of another kind breaks no screen', () => {
  const i18n = createI18n();
  const settings: Settings = { ...defaultSettings(), setupComplete: true };
  const told = {
    settings,
    revision: settingsRevision(settings),
    net: { ip: '192.168.1.20' },
    capabilities: ['patch', 'catalog'],
    quran: { playing: true, surah: 18, ayah: 1 },
    adhan: { prayer: 'asr' },
    visible: true,
    version: '1.0.0',
    name: 'Hall',
    screen: 'quran',
  };
  const others = [undefined, null, true, 7, 'x', [], [null], {}, { surah: 'x', prayer: 7, ip: [] }];
  const states = others.flatMap((other) => [
    ...Object.keys(told).map((field) => ({ ...told, [field]: other })),
    ...Object.keys(settings).map((field) => ({ ...told, settings: { ...settings, [field]: other } })),
  ]);
  const seen = states.flatMap((state) => {
    const saying = parseTvMessage({ type: 'state', state });
    if (saying?.type !== 'state') return [];
    const status = { ...NO_CONTACT, via: 'lan' as const, state: saying.state };
    const own = migrateSettings(saying.state.settings);
    const sent = withSections(saying.state.settings, settings, SEND_SECTIONS);
    const lines = tvLines([{ ...status, pairing }], new Date(NOW), i18n);
    expect(migrateSettings(sent).school).toBe(settings.school);
    return [JSON.stringify([lines, tvLine(status, new Date(NOW), i18n), tvRowsContext(status.state), own])];
  });
  expect(seen.length).toBeGreaterThan(200);
  expect(seen.filter((text) => /NaN|undefined|\[object/.test(text))).toEqual([]);
  for (const part of ['settings', 'revision'] as const)
    expect(parseTvMessage({ type: 'state', state: { ...told, [part]: null } })).toBeNull();
});
