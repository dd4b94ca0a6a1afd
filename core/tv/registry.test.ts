import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { openStoredDocument } from '@/core/document/stored-document';
import { RemoteHost } from '@/core/other-devices/tv-host';
import { fakeAudio } from '@/core/player/fake-audio';
import { createMemoryStore } from '@/core/stored/in-memory';
import { storedDocumentPort } from '@/core/stored/keys';
import type { OpenSocket } from './lan-link';
import type { Mailbox, MailboxReply } from './mailbox';
import { mailboxTtl, type RemoteMessage, type TvState } from './messages';
import type { TvPairing } from './pairing';
import { createPairingStore } from './pairing-store';
import { TvRegistry } from './registry';
import { messageId, type RemoteEnvelope, seal, settingsRevision } from './seal';
import { waitingChanges } from './sent-changes';
import { earlierChanges, NO_CONTACT } from './status';

const pairing: TvPairing = {
  tv: '0123456789abcdef',
  secret: '0123456789abcdef0123456789abcdef',
  name: 'Hall',
  ip: '192.168.1.7',
  mac: '',
  pairedAt: '',
};

/** A phone, a TV, and what lies between them. `carries` says how often a frame arrives: 0, 1 or more times. */
function home({ carries = () => 1, delay = () => 5 }: { carries?: () => number; delay?: () => number } = {}) {
  const stage = fakeAudio(() => 0);
  const { timers, now } = stage;
  const steps = async (ms: number) => {
    for (let left = ms; left > 0; left -= 20) {
      stage.advance(20);
      await new Promise((next) => setImmediate(next));
    }
  };
  const done: string[] = [];
  let settings: Settings = { ...defaultSettings(), setupComplete: true };
  const host = new RemoteHost({
    identity: () => pairing,
    state: (): TvState => ({ settings, revision: settingsRevision(settings) }),
    settings: () => settings,
    save: (next) => {
      settings = next;
      return true;
    },
    command: (message) => void done.push(JSON.stringify(message)),
    now,
  });

  /** `velmo`: the TV opens the link by itself, but only Velmo answers. */
  const wire = { up: true, velmo: true, breaks: () => {} };
  const openSocket: OpenSocket = (_, on) => {
    if (!wire.up) {
      timers.set(on.closed, 1);
      return { send: () => {}, close: () => {} };
    }
    wire.breaks = on.closed;
    const carry = (run: () => void) => {
      for (let times = carries(); times > 0; times -= 1) timers.set(() => wire.up && run(), delay());
    };
    timers.set(on.open, 1);
    return {
      send: (frame) =>
        carry(() => {
          if (!wire.velmo) return;
          for (const data of host.handle(JSON.parse(frame).params.data))
            carry(() => on.message(JSON.stringify({ event: 'velmo', data })));
        }),
      close: () => {},
    };
  };

  const box = {
    queue: [] as (RemoteEnvelope & { ttl: number })[],
    results: [] as { to: string; ok: boolean; error?: string }[],
    seenAt: 0,
    /** The settings that the TV left at its last check. */
    left: settings,
    slowMs: 0,
    sendMs: 0,
    refuses: false,
  };
  const mailbox: Mailbox = {
    state: async (): Promise<MailboxReply> => {
      const state = { settings: box.left, revision: settingsRevision(box.left) };
      const reply = {
        state,
        revision: state.revision,
        queue: box.queue,
        results: box.results,
        waiting: box.queue.length,
        seenAt: new Date(box.seenAt).toISOString(),
        now: new Date(now()).toISOString(),
      };
      if (box.slowMs) await new Promise<void>((come) => timers.set(come, box.slowMs));
      return reply;
    },
    send: async (_, message, id = messageId()) => {
      if (box.sendMs) await new Promise<void>((come) => timers.set(come, box.sendMs));
      if (box.refuses) return { ok: false, error: 'too-large' };
      box.queue.push({ ...seal(pairing, message, now(), id), ttl: mailboxTtl(message) });
      return { ok: true, via: 'mailbox', id };
    },
    cancel: async (_, id) => {
      const left = box.queue.filter((message) => message.id !== id);
      const cancelled = left.length < box.queue.length;
      box.queue = left;
      return cancelled;
    },
  };
  const tvLooksIn = () => {
    box.seenAt = now();
    for (const message of box.queue) {
      const [result] = host.handle(message);
      if (result) box.results.push(JSON.parse(result.body));
    }
    box.queue = [];
    box.left = settings;
  };

  const changeOnTv = (change: (now: Settings) => Settings) => {
    settings = change(settings);
  };

  let kept: readonly TvPairing[] = [pairing];
  const store = { keeps: true };
  const start = () =>
    new TvRegistry({
      pairings: {
        read: () => kept,
        save: async (next) => {
          kept = next;
          return store.keeps;
        },
      },
      openSocket,
      mailbox,
      timers,
      now,
      notify: () => {},
    });
  const registry = start();
  /** Awaits `work` while the clock runs. */
  const during = async <Value>(work: Promise<Value>): Promise<Value> => {
    let value: { of: Value } | undefined;
    work.then((of) => {
      value = { of };
    });
    while (!value) await steps(20);
    return value.of;
  };
  return {
    registry,
    start,
    wire,
    box,
    store,
    done,
    steps,
    during,
    tvLooksIn,
    changeOnTv,
    settings: () => settings,
  };
}

const { tv } = pairing;
const school = (name: Settings['school']) => (now: Settings) => ({ ...now, school: name });
const toggle: RemoteMessage = { type: 'quran', action: 'toggle' };

test('at home a command is done at once, and a change of settings lands as foretold', async () => {
  const { registry, during, done, steps, settings } = home();
  registry.watch(tv);
  await steps(100);
  expect(await during(registry.send(tv, toggle))).toMatchObject({ ok: true, via: 'lan' });
  expect(done).toHaveLength(1);

  const both = Promise.all([registry.patch(tv, school('shafii')), registry.patch(tv, school('maliki'))]);
  expect(registry.view(tv)?.state?.settings.school).toBe('maliki'); // seen before it landed
  expect((await during(both)).every(({ ok }) => ok)).toBe(true);
  expect(settings().school).toBe('maliki');
  expect(registry.view(tv)?.sent.map(({ status }) => status)).toEqual(['done', 'done', 'done']);
  expect(await during(registry.patch(tv, school('maliki')))).toEqual({ ok: true, via: 'lan' });
});

test('while the TV is off, a later change takes the place of the one that waits; commands are refused', async () => {
  const { registry, wire, during, steps, box, tvLooksIn, settings } = home();
  wire.up = false;
  registry.watch(tv);
  await steps(4 * 60_000);
  expect(await during(registry.send(tv, toggle))).toEqual({ ok: false, error: 'tv-off' });
  await during(registry.patch(tv, school('shafii'), 'Asr'));
  await during(registry.patch(tv, (now) => ({ ...now, method: 'isna' }), 'Method'));
  expect(box.queue).toHaveLength(1);
  expect(registry.view(tv)?.sent.map(({ status }) => status)).toEqual(['cancelled', 'waiting']);
  await during(registry.patch(tv, (now) => ({ ...now, hijriAtMaghrib: true }), 'New day'));
  const waits = registry.view(tv)?.sent.at(-1);
  expect(waits?.parts).toEqual(['Asr', 'Method', 'New day']);
  expect(await during(registry.cancel(tv, waits?.id ?? '', 2))).toBe(true); // the others wait on
  tvLooksIn();
  expect(settings()).toMatchObject({ school: 'shafii', method: 'isna', hijriAtMaghrib: false });
  await steps(16_000);
  expect(registry.view(tv)?.sent.at(-1)?.status).toBe('done');
});

test('cancelled one right after the other, two changes leave what they waited with, and a new one joins it', async () => {
  const { registry, wire, box, during, steps, tvLooksIn, settings } = home();
  wire.up = false;
  registry.watch(tv);
  await steps(100);
  await during(registry.patch(tv, school('shafii'), 'Asr'));
  await during(registry.patch(tv, (now) => ({ ...now, method: 'isna' }), 'Method'));
  await during(registry.patch(tv, (now) => ({ ...now, hijriAtMaghrib: true }), 'New day'));
  const id = registry.view(tv)?.sent.at(-1)?.id ?? '';
  box.sendMs = 500;
  const cancelled = [registry.cancel(tv, id, 0), registry.cancel(tv, id, 1)];
  await steps(200);
  expect(waitingChanges(registry.view(tv)?.sent ?? [])).toHaveLength(1); // no screen drops it meanwhile
  const joins = registry.patch(tv, (now) => ({ ...now, fajrDisplayEnd: 'sunrise' }), 'Fajr');
  expect(await during(Promise.all(cancelled))).toEqual([true, true]);
  await during(joins);
  tvLooksIn();
  const { method } = defaultSettings();
  expect(settings()).toMatchObject({
    school: 'hanafi',
    method,
    hijriAtMaghrib: true,
    fajrDisplayEnd: 'sunrise',
  });
});

test('no change is lost while the TV reports later than it takes them, or comes back to the home network', async () => {
  const { registry, wire, during, steps, tvLooksIn, settings } = home();
  const seen = () => registry.view(tv)?.state?.settings;
  wire.up = false;
  registry.watch(tv);
  await steps(100);
  await during(registry.patch(tv, school('shafii')));
  tvLooksIn();
  await during(registry.patch(tv, (now) => ({ ...now, method: 'isna' })));
  await steps(16_000); // the phone learns of the first change only now
  expect(seen()).toMatchObject({ school: 'shafii', method: 'isna' });
  await during(registry.patch(tv, (now) => ({ ...now, hijriAtMaghrib: true })));
  tvLooksIn();
  expect(settings()).toMatchObject({ school: 'shafii', method: 'isna', hijriAtMaghrib: true });

  await steps(16_000);
  await during(registry.patch(tv, school('maliki')));
  wire.up = true;
  await steps(16_000);
  expect(registry.view(tv)?.via).toBe('lan');
  await during(registry.patch(tv, (now) => ({ ...now, method: 'mwl' })));
  expect(settings()).toMatchObject({ school: 'maliki', method: 'mwl' });
});

test('a change that the TV finds in its mailbox shows as soon as it is done, also at home', async () => {
  const { registry, wire, during, steps, tvLooksIn } = home();
  wire.up = false;
  registry.watch(tv);
  await steps(100);
  await during(registry.patch(tv, school('shafii')));
  wire.up = true;
  await steps(16_000);
  tvLooksIn();
  await steps(16_000);
  expect(registry.view(tv)).toMatchObject({ via: 'lan', state: { settings: { school: 'shafii' } } });
  expect(registry.view(tv)?.sent.at(-1)?.status).toBe('done');
});

test('while the TV shows another app, its settings are known, and a change waits for Velmo', async () => {
  const { registry, wire, during, steps, tvLooksIn, settings } = home();
  wire.velmo = false;
  registry.watch(tv);
  await steps(16_000);
  expect(registry.view(tv)).toMatchObject({ via: 'lan', state: { visible: false, settings: settings() } });
  expect(await during(registry.patch(tv, school('shafii')))).toMatchObject({ ok: true, via: 'mailbox' });
  wire.velmo = true;
  tvLooksIn();
  await steps(16_000);
  expect(settings().school).toBe('shafii');
  const view = registry.view(tv);
  expect(view?.state).toEqual({ settings: settings(), revision: settingsRevision(settings()) });
  expect(view?.sent.at(-1)?.status).toBe('done');
});

test('after a restart only the changes of settings still count as waiting for a TV that was just turned off', async () => {
  const { registry, start, wire, during, steps, tvLooksIn } = home();
  wire.up = false;
  tvLooksIn();
  registry.watch(tv);
  await steps(100);
  for (const sent of [
    registry.send(tv, toggle),
    registry.send(tv, toggle),
    registry.patch(tv, school('shafii')),
  ])
    expect(await during(sent)).toMatchObject({ via: 'mailbox' });
  const restarted = start();
  restarted.watch(tv);
  for (const phone of [registry, restarted]) phone.refresh(tv);
  await steps(100);
  const earlier = (phone: TvRegistry) => earlierChanges(phone.view(tv) ?? NO_CONTACT);
  expect([earlier(registry), earlier(restarted)]).toEqual([0, 1]);
  await during(restarted.send(tv, toggle));
  expect(earlier(restarted)).toBe(1);
});

test('what the TV reported and the phone changed at home still holds when the phone leaves', async () => {
  const { registry, wire, during, steps, tvLooksIn } = home();
  registry.watch(tv);
  await steps(1000);
  await during(registry.patch(tv, school('shafii')));
  wire.up = false; // the link stays open, as neither side closes it
  expect(await during(registry.send(tv, toggle))).toMatchObject({ via: 'mailbox' });
  expect(registry.view(tv)).toMatchObject({ via: 'mailbox', state: { settings: { school: 'shafii' } } });
  // The mailbox still has the settings of before, to which this change leads back.
  await during(registry.patch(tv, school('hanafi')));
  await steps(16_000);
  expect(registry.view(tv)?.sent.at(-1)?.status).toBe('waiting');

  wire.up = true;
  tvLooksIn();
  await steps(16_000);
  expect(registry.view(tv)).toMatchObject({ via: 'lan', waiting: 0 });
  expect(registry.view(tv)?.sent.map(({ status }) => status)).toEqual(['done', 'done', 'done']);
});

test('a TV that was asked to turn on counts as on once it answers, not because its old link is still open', async () => {
  const { registry, wire, during, steps } = home();
  registry.watch(tv);
  await steps(100);
  wire.up = false;
  expect(await during(registry.answersAtHome(tv))).toBe(false);
  const answers = registry.answersAtHome(tv);
  await steps(8000);
  wire.up = true;
  expect(await during(answers)).toBe(true);
});

test('a waiting change is neither marked as taken by a reply from before it, nor as cancelled when it is lost', async () => {
  const { registry, wire, box, during, steps } = home();
  wire.up = false;
  registry.watch(tv);
  await steps(100);
  box.slowMs = 1000;
  registry.refresh(tv);
  await during(registry.patch(tv, school('shafii')));
  await steps(1100);
  expect(registry.view(tv)?.sent.map(({ status }) => status)).toEqual(['waiting']);
  box.refuses = true;
  expect(await during(registry.patch(tv, school('maliki')))).toMatchObject({ ok: false });
  expect(registry.view(tv)?.sent).toMatchObject([{ status: 'failed', error: 'too-large' }]);
});

test('a TV that is paired again stays connected; a pairing that can’t be saved leaves all as it was', async () => {
  const { registry, store, during, steps } = home();
  registry.watch(tv);
  await steps(100);
  await during(registry.add({ ...pairing, name: 'Kitchen' }));
  await steps(100);
  expect(registry.view(tv)).toMatchObject({ via: 'lan', pairing: { name: 'Kitchen' } });
  store.keeps = false;
  expect(await during(registry.add(pairing))).toBe(false);
  expect(await during(registry.add({ ...pairing, tv: 'fedcba9876543210' }))).toBe(false);
  expect(registry.pairings().map(({ name }) => name)).toEqual(['Kitchen']);
});

test('a change of outdated settings is made again on those that the TV has now', async () => {
  const { registry, during, steps, settings, changeOnTv } = home();
  registry.watch(tv);
  await steps(100);
  changeOnTv((now) => ({ ...now, method: 'isna' }));
  expect(await during(registry.patch(tv, school('shafii')))).toMatchObject({ ok: true });
  expect(settings()).toMatchObject({ school: 'shafii', method: 'isna' });
});

test('a pairing whose secret couldn’t be saved is saved the next time, and none is lost while unreadable', async () => {
  const values = new Map([['velmo.tvs', JSON.stringify([pairing, { tv: 'no secret' }])]]);
  const safe = new Map<string, string>();
  let opens = true;
  let unreadable = '';
  let fails = false;
  const open = async () => {
    const store = createMemoryStore(values);
    const get = (key: string) => {
      if (fails) throw new Error('locked');
      return store.get(key);
    };
    const kept = createPairingStore(openStoredDocument(storedDocumentPort({ ...store, get }, 'velmo.tvs')), {
      open: async () => {},
      get: (name) => {
        if (unreadable && name.includes(unreadable)) throw new Error('locked');
        return safe.get(name) ?? null;
      },
      set: async (name, secret) => opens && !!safe.set(name, secret),
      remove: async (name) => safe.delete(name),
    });
    await kept.open().catch(() => {});
    return kept;
  };
  const kept = await open();
  expect(kept.read()).toEqual([pairing]);
  expect(values.get('velmo.tvs')).not.toContain(pairing.secret); // where an earlier version left it

  const both = [pairing, { ...pairing, tv: 'fedcba9876543210' }];
  opens = false;
  expect(await kept.save(both)).toBe(false);
  opens = true;
  expect(await kept.save(both)).toBe(true);
  expect((await open()).read()).toEqual(both);

  unreadable = pairing.tv;
  const locked = await open();
  const third = { ...pairing, tv: '0000000000000000' };
  expect([locked.read(), locked.isComplete()]).toEqual([[both[1]], false]);
  expect(await locked.save([both[1], third])).toBe(true); // beside the one that it couldn't see
  expect(await locked.open()).toBe(false);
  unreadable = '';
  expect(await locked.open()).toBe(true);
  expect((await open()).read()).toEqual([...both, third]);
  expect(locked.read()).toHaveLength(3);

  fails = true;
  const blind = await open();
  expect([blind.read(), blind.isComplete(), await blind.save([third])]).toEqual([[], false, false]);
  fails = false;

  const [tab, otherTab] = [await open(), await open()];
  const fourth = { ...pairing, tv: '1111111111111111' };
  const [first, , last] = tab.read();
  await tab.save([first, { ...last, name: 'Kitchen' }]);
  await otherTab.save([...otherTab.read(), fourth]);
  const paired = await open();
  expect(paired.read()).toEqual([first, { ...last, name: 'Kitchen' }, fourth]);

  await paired.save([]);
  expect(safe.size).toBe(0);
});

test('unpaired, nothing of a TV goes on', async () => {
  const { registry, during, steps } = home();
  registry.watch(tv);
  await steps(100);
  await during(registry.remove(tv));
  expect(registry.view(tv)).toBeNull();
  expect(await during(registry.send(tv, toggle))).toEqual({ ok: false, error: 'unknown-pairing' });
});

test('over ten thousand messages on a network that loses, doubles and delays, no command is done twice', async () => {
  let seed = 7;
  const random = () => {
    seed = (seed * 1_103_515_245 + 12_345) % 2 ** 31;
    return seed / 2 ** 31;
  };
  const { registry, done, steps, wire, tvLooksIn } = home({
    carries: () => (random() < 0.1 ? 0 : random() < 0.15 ? 2 : 1),
    delay: () => 1 + random() * (random() < 0.02 ? 9000 : 80),
  });
  registry.watch(tv);
  await steps(200);
  let sent = 0;
  const outcomes: boolean[] = [];
  while (sent < 10_000) {
    for (let each = 0; each < 8; each += 1) {
      sent += 1;
      const command: RemoteMessage = { type: 'quran', action: 'open', surah: 1 + (sent % 114), ayah: sent };
      registry.send(tv, command).then(({ ok }) => outcomes.push(ok));
    }
    if (random() < 0.01) wire.breaks();
    await steps(200);
    tvLooksIn();
  }
  await steps(20_000);
  tvLooksIn();
  expect(outcomes).toHaveLength(sent);
  expect(new Set(done).size).toBe(done.length);
  expect(done.length).toBeGreaterThan(0.9 * sent);
});
