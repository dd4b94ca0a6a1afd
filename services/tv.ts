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
const LOOKS_IN_MS = 500;

/** A TV to try the phone with: it does what it is told, and shows its state as a page at /tv. */
export async function openTv(
  mailbox: MailboxService,
  now = Date.now,
): Promise<{ service: Service; close: () => void }> {
  const identity = newIdentity((bytes) => randomBytes(bytes).toString('hex'), 'Living room', now());
  let settings: Settings = { ...defaultSettings(), setupComplete: true };
  let shown: Pick<TvState, 'quran' | 'adhan' | 'screen'> = { screen: 'home', adhan: null };
  let ear: HifzEar | null = null;
  // Each server has a TV of its own: any such address is this machine.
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
      else shown = { ...shown, ...after(message, shown) };
      return undefined;
    },
    now,
  });

  const server = createServer((_, answer) => answer.end(JSON.stringify({ visible: true })));
  const channel = new WebSocketServer({ server });
  channel.on('connection', (phone) =>
    phone.on('message', (frame) => {
      const { event, data } = read(String(frame))?.params ?? {};
      for (const other of channel.clients) if (other !== phone) other.send(JSON.stringify({ event, data }));
      for (const envelope of host.handle(data))
        for (const client of channel.clients) client.send(JSON.stringify({ event, data: envelope }));
    }),
  );
  // Where the port is taken, this TV is reached through the mailbox alone.
  const atHome = await new Promise<boolean>((tell) => {
    channel.on('error', () => tell(false));
    server.listen(PORT, ip, () => tell(true));
  });

  mailbox.open(identity.tv, mailboxKey(identity));
  let answers: RemoteEnvelope[] = [];
  const looksIn = setInterval(() => {
    const messages = mailbox.checkIn(identity.tv, host.stateEnvelope(), answers);
    answers = messages.flatMap((message) => host.handle(message));
  }, LOOKS_IN_MS);

  const page = () => {
    const link = pairingUri(identity, atHome ? ip : '');
    const { settings: chosen, ...rest } = state();
    const { location, method, school } = chosen;
    return `<!doctype html><meta charset="utf-8"><title>Velmo on TV</title>
<link rel="icon" type="image/svg+xml" href="/mark.svg">
<meta http-equiv="refresh" content="1">
<body style="font:18px sans-serif;background:#061623;color:#f6ecd8;padding:6vw">
<h1>${identity.name}</h1><p><a id="pair" style="color:#6fe0ef" href="${link.replace('velmo://', '/')}">Pair a phone</a></p>
${ear ? recited(ear) : ''}
<pre id="state">${escaped(JSON.stringify({ ...rest, location, method, school }, null, 2))}</pre>`;
  };
  return {
    service: (_, { pathname }) =>
      pathname === '/tv' ? new Response(page(), { headers: { 'content-type': 'text/html' } }) : null,
    close: () => {
      clearInterval(looksIn);
      for (const client of channel.clients) client.terminate();
      channel.close();
      server.close();
    },
  };
}

/** The recitation beside the TV, large enough to follow from across the room. */
function recited(ear: HifzEar): string {
  const { surah, from, to, ayah, last, clean, prompted, corrected, heard, total, ended } = ear;
  const { t } = createI18n();
  const [sign, said] = last ? VERDICTS[last.mark] : [];
  const lines = [
    t('hifz.range', { surah: SURAHS[surah - 1].name, from, to }),
    ended ? t('hifz.report') : `${t('hifz.ayahN', { n: ayah })} · ${heard}/${total}`,
    said ? `${sign} ${t(said, { n: last?.ayah ?? 0 })} ${last?.words}` : '',
    t('hifz.counts', { recited: clean + prompted + corrected, prompted, corrected }),
  ];
  return `<section data-testid="recitation" style="font-size:6vmin">${lines.map((line) => `<p>${escaped(line)}</p>`).join('')}</section>`;
}

const VERDICTS = {
  clean: ['✓', 'hifz.ear.passed'],
  prompted: ['?', 'hifz.ear.prompted'],
  corrected: ['✗', 'hifz.ear.corrected'],
} as const;

/** What the TV shows once it did as it was told. */
function after(message: RemoteMessage, { quran }: Pick<TvState, 'quran'>): Partial<TvState> {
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
      if (!quran) return {};
      return { quran: message.action === 'stop' ? undefined : stepped(quran, message.action) };
    default:
      return {};
  }
}

function stepped(quran: NonNullable<TvState['quran']>, action: string): TvState['quran'] {
  const { playing, surah, ayah } = quran;
  const within = (n: number, most: number) => Math.min(most, Math.max(1, n));
  const by = action.startsWith('next') ? 1 : -1;
  if (action === 'toggle') return { ...quran, playing: !playing };
  if (action.endsWith('Surah')) return { playing, surah: within(surah + by, SURAHS.length), ayah: 1 };
  return { playing, surah, ayah: within(ayah + by, SURAHS[surah - 1].ayahs) };
}

const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

function read(frame: string): { params?: { event?: string; data?: string } } | null {
  try {
    return JSON.parse(frame);
  } catch {
    return null;
  }
}
