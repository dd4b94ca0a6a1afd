import { truncate } from '@/core/text/truncate';

// A TV shows a link as a QR code. A phone that reads it can control the TV: it holds the secret that signs messages.

const REMOTE_PROTOCOL = '1';
export const NAME_MAX = 40;
const KEYS = ['v', 'tv', 'k', 'n', 'ip', 'm'] as const;

export type TvPairing = {
  /** The TV's identifier. */
  tv: string;
  secret: string;
  name: string;
  /** Its address in the home network, or "". */
  ip: string;
  /** The hardware address that wakes it, or "". */
  mac: string;
  /** When the link was read. */
  pairedAt: string;
};

export function parsePairingUri(text: string, now: Date): TvPairing | null {
  const [, query] = /^velmo:\/\/pair\?([\s\S]*)$/.exec(text.trim()) ?? [];
  if (query === undefined) return null;
  const fields = new Map<string, string>();
  for (const piece of query.split('&')) {
    const at = piece.indexOf('=');
    if (at < 1) continue;
    try {
      fields.set(piece.slice(0, at), decodeURIComponent(piece.slice(at + 1)));
    } catch {
      return null;
    }
  }
  return parsePairingParams(Object.fromEntries(fields), now);
}

/** Reads the link's parameters, as the app gets them when the link is opened on the phone. */
export function parsePairingParams(
  { v, tv = '', k: secret = '', n: name = '', ip = '', m: mac = '' }: Partial<Record<string, string>>,
  now: Date,
): TvPairing | null {
  if (v !== REMOTE_PROTOCOL || !/^[0-9a-f]{16}$/.test(tv) || !/^[0-9a-f]{32}$/.test(secret)) return null;
  return {
    tv,
    secret,
    name: truncate(String(name), NAME_MAX) || 'TV', // an array if the link names it twice
    ip: isTvAddress(ip) ? ip : '',
    mac: /^[0-9a-f]{2}(:[0-9a-f]{2}){5}$/i.test(mac) ? mac.toLowerCase() : '',
    pairedAt: now.toISOString(),
  };
}

export type TvIdentity = {
  tv: string;
  secret: string;
  name: string;
  /** True until the first phone has paired. */
  awaiting?: boolean;
  /** In ms. */
  awaitingSince?: number;
};

/** `random` returns that many bytes as hex. */
export const newIdentity = (random: (bytes: number) => string, name: string, now: number): TvIdentity => ({
  tv: random(8),
  secret: random(16),
  name: truncate(name, NAME_MAX),
  awaiting: true,
  awaitingSince: now,
});

export function pairingUri({ tv, secret, name }: TvIdentity, ip = '', mac = ''): string {
  const values = [REMOTE_PROTOCOL, tv, secret, name, ip, mac];
  return `velmo://pair?${KEYS.map((key, at) => `${key}=${encodeURIComponent(values[at])}`).join('&')}`;
}

/** Whether an address lies in a home network. A pairing link or a TV mustn't send the phone to any other. */
export function isHomeAddress(text: string): boolean {
  const parts = /^\d{1,3}(\.\d{1,3}){3}$/.test(text) ? text.split('.').map(Number) : [];
  const [a, b] = parts;
  if (parts.length !== 4 || parts.some((part) => part > 255)) return false;
  return a === 10 || (a === 172 && b >= 16 && b <= 31) || (a === 192 && b === 168);
}

/** Also allows this machine, where `npm start` runs a TV. */
export const isTvAddress = (text: string) => isHomeAddress(text) || /^127(\.\d{1,3}){3}$/.test(text);

/** Reaches every device in the TV's network: a sleeping TV has no address of its own. */
export const broadcastOf = (ip: string) => (ip ? ip.replace(/\d+$/, '255') : '255.255.255.255');
