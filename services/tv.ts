import { randomBytes } from 'node:crypto';
import { createServer } from 'node:http';
import { WebSocketServer } from 'ws';
import { defaultSettings, type Settings } from '@/core/document/document';
import { RemoteHost } from '@/core/other-devices/tv-host';
import { SURAHS } from '@/core/quran/surahs';
import { createI18n } from '@/core/text/i18n';
import { type HifzEar, type RemoteMessage, type TvState, tvCapabilitiesOf } from '@/core/tv/messages';
import { newIdentity, pairingUri } from '@/core/tv/pairing';
import { mailboxKey, type RemoteEnvelope, settingsRevision } from '@/core/tv/seal';
import type { MailboxService } from './mailbox';
import type { Service } from './service';

const PORT = 8001;
const MAILBOX_CHECK_MS = 500;

/** A simulated TV to try the phone with. It shows its state on the page /tv. */
export async function openTv(
  mailbox: MailboxService,
  now = Date.now,
): Promise<{ service: Service; close: () => void }> {
  const identity = newIdentity((bytes) => randomBytes(bytes).toString('hex'), 'Living room', now());
  let settings: Settings = { ...defaultSettings(), setupComplete: true };
  let shown: Pick<TvState, 'quran' | 'adhan' | 'screen'> = { screen: 'home', adhan: null };
  let ear: HifzEar | null = null;
  // A random local address, since several servers with their own TVs may run: all of 127.x.x.x is this machine.
  const ip = `127.${1 + (randomBytes(1)[0] % 250)}.${randomBytes(1)[0]}.1`;

  const state = (): TvState => ({
    settings,
    revision: settingsRevision(settings),
    net: { ip },
    capabilities: tvCapabilitiesOf({ hifzEar: true, adhanTest: true, mailboxResults: true, catalog: true }),
    visible: true,
    version: '1.0.0',
    name: identity.name,
    ...shown,
  });
  const host = new RemoteHost({
    identity: () => identity,
    state,
    settings: () => settings,
    save: (next) => {
      settings = next;
      return true;
    },
    command: (message) => {
      if (message.type === 'hifz') ear = message.ear;
      else shown = { ...shown, ...changeBy(message, shown) };
      return undefined;
    },
    now,
  });

  const server = createServer((_, answer) => {
    answer.setHeader('access-control-allow-origin', '*'); // the app in the browser has another address
    answer.end(JSON.stringify({ visible: true }));
  });
  const channel = new WebSocketServer({ server });
  channel.on('connection', (phone) => {
    phone.on('message', (frame) => {
      const { event, data } = parseFrame(String(frame))?.params ?? {};
      for (const other of channel.clients) if (other !== phone) other.send(JSON.stringify({ event, data }));
      for (const envelope of host.handle(data))
        for (const client of channel.clients) client.send(JSON.stringify({ event, data: envelope }));
    });
    phone.on('error', () => {}); // a damaged frame, for which the library closes the connection
  });
  // If the port is taken, phones can only reach this TV through the mailbox.
  const hasAddress = await new Promise<boolean>((resolve) => {
    channel.on('error', () => resolve(false));
    server.listen(PORT, ip, () => resolve(true));
  });

  mailbox.open(identity.tv, mailboxKey(identity));
  let results: RemoteEnvelope[] = [];
  const mailboxTimer = setInterval(() => {
    const messages = mailbox.checkIn(identity.tv, host.stateEnvelope(), results);
    results = messages.flatMap((message) => host.handle(message));
  }, MAILBOX_CHECK_MS);

  const page = () => {
    const link = pairingUri(identity, hasAddress ? ip : '');
    const { settings: chosen, ...rest } = state();
    const { location, method, school } = chosen;
    return `<!doctype html><meta charset="utf-8"><title>Velmo on TV</title>
<link rel="icon" type="image/svg+xml" href="/mark.svg">
<meta http-equiv="refresh" content="1">
<body style="font:18px sans-serif;background:#061623;color:#f6ecd8;padding:6vw">
<h1>${identity.name}</h1><p><a id="pair" style="color:#6fe0ef" href="${link.replace('velmo://', '/')}">Pair a phone</a></p>
${ear ? recitationHtml(ear) : ''}
<pre id="state">${escapeHtml(JSON.stringify({ ...rest, location, method, school }, null, 2))}</pre>`;
  };
  return {
    service: (_, { pathname }) =>
      pathname === '/tv' ? new Response(page(), { headers: { 'content-type': 'text/html' } }) : null,
    close: () => {
      clearInterval(mailboxTimer);
      for (const client of channel.clients) client.terminate();
      channel.close();
      server.close();
    },
  };
}

/** The recitation check in large text. */
function recitationHtml(ear: HifzEar): string {
  const { surah, from, to, ayah, last, clean, prompted, corrected, heard, total, ended } = ear;
  const { t } = createI18n();
  const [sign, verdict] = last ? VERDICTS[last.mark] : [];
  const lines = [
    t('hifz.range', { surah: SURAHS[surah - 1].name, from, to }),
    ended ? t('hifz.report') : `${t('hifz.ayahN', { n: ayah })} · ${heard}/${total}`,
    verdict ? `${sign} ${t(verdict, { n: last?.ayah ?? 0 })} ${last?.words}` : '',
    t('hifz.counts', { recited: clean + prompted + corrected, prompted, corrected }),
  ];
  return `<section data-testid="recitation" style="font-size:6vmin">${lines.map((line) => `<p>${escapeHtml(line)}</p>`).join('')}</section>`;
}

const VERDICTS = {
  clean: ['✓', 'hifz.ear.passed'],
  prompted: ['?', 'hifz.ear.prompted'],
  corrected: ['✗', 'hifz.ear.corrected'],
} as const;

/** The changes that a command makes to the TV's state. */
function changeBy(message: RemoteMessage, { quran }: Pick<TvState, 'quran'>): Partial<TvState> {
  switch (message.type) {
    case 'screen':
      return { screen: message.screen };
    case 'adhan':
      return { adhan: message.action === 'test' ? { prayer: 'dhuhr' } : null };
    case 'quran':
      if (message.action === 'open') {
        const { surah, ayah } = message;
        return { screen: 'quran', quran: { playing: true, surah, ayah } };
      }
      if (message.action === 'stop') return { quran: undefined };
      if (quran) return { quran: moved(quran, message.action) };
      return message.action === 'toggle' ? { quran: { playing: true, surah: 1, ayah: 1 } } : {};
    default:
      return {};
  }
}

function moved(quran: NonNullable<TvState['quran']>, action: string): TvState['quran'] {
  const { playing, surah, ayah } = quran;
  const clamp = (n: number, max: number) => Math.min(max, Math.max(1, n));
  const step = action.startsWith('next') ? 1 : -1;
  if (action === 'toggle') return { ...quran, playing: !playing };
  if (action.endsWith('Surah')) return { playing, surah: clamp(surah + step, SURAHS.length), ayah: 1 };
  return { playing, surah, ayah: clamp(ayah + step, SURAHS[surah - 1].ayahs) };
}

const escapeHtml = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

function parseFrame(frame: string): { params?: { event?: string; data?: string } } | null {
  try {
    return JSON.parse(frame);
  } catch {
    return null;
  }
}
