import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { type AddressInfo, isIPv6 } from 'node:net';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream as NodeReadableStream } from 'node:stream/web';
import { addresses } from './addresses';
import { catalog } from './catalog';
import { contributionKeys, contributions } from './contributions';
import { serveFile } from './folder';
import { MailboxService } from './mailbox';
import { masjidSubmissions } from './masjid-submissions';
import { masjidLookup } from './masjids';
import { pageFonts } from './page-fonts';
import { recitations } from './recitations';
import { errorResponse, type Service } from './service';
import { openTv } from './tv';

export type Server = { address: string; close: () => Promise<void> };

type Options = {
  /** 0 for any free port. */
  port?: number;
  host?: string;
  /** The built browser app. */
  app?: string;
  /** The pack server's folder. Its paths are the URLs. */
  packs?: string;
  /** Recordings of the Quran, with a folder for each voice. */
  recordings?: string;
  /** The clock of all services. */
  now?: () => number;
};

/** The pack server's pictures, which are part of the sources. */
const DRAWN = 'services/packs';

/** Starts the browser app and all services on one address. */
export async function startServer(options: Options = {}): Promise<Server> {
  const { port = 0, host = '127.0.0.1', app = 'dist', packs = 'data/built/packs' } = options;
  const { recordings = 'data/recordings', now = Date.now } = options;
  const mailbox = new MailboxService(now);
  const tv = await openTv(mailbox, now);
  const services: Service[] = [
    health,
    catalog(packs),
    pageFonts(packs),
    recitations(recordings, 'data/built'),
    packServer(packs),
    packServer(DRAWN),
    masjidLookup(packs, now),
    masjidSubmissions(),
    contributions(contributionKeys, now),
    mailbox.service,
    tv.service,
    addresses('data/built/cities.json'),
    browserApp(app),
  ];

  const answer = async (request: Request) => {
    if (request.method === 'OPTIONS') return new Response(null, { status: 204 });
    const url = new URL(request.url);
    for (const service of services) {
      const response = await service(request, url);
      if (response) return response;
    }
    return errorResponse(404, 'not found');
  };

  const server = createServer(async (incoming, outgoing) => {
    try {
      const request = asRequest(incoming);
      await send(request ? await answer(request) : errorResponse(400, 'not a request'), outgoing);
    } catch (error) {
      if (outgoing.destroyed) return; // the client has disconnected
      console.error(`${incoming.method} ${incoming.url}:`, error);
      if (outgoing.headersSent) outgoing.destroy();
      else await send(errorResponse(500, 'failed'), outgoing);
    }
  });
  await new Promise<void>((open, fail) => server.once('error', fail).listen(port, host, open));

  const { port: taken } = server.address() as AddressInfo;
  const own = isThisMachine(host) ? 'localhost' : isIPv6(host) ? `[${host}]` : host;
  return {
    address: `http://${own}:${taken}`,
    close: () =>
      new Promise((closed) => {
        tv.close();
        server.close(() => closed());
        server.closeAllConnections();
      }),
  };
}

/** Also for the addresses by which a server listens to all networks: no browser can open those. */
const isThisMachine = (host: string) => ['127.0.0.1', '::1', '0.0.0.0', '::'].includes(host);

const health: Service = (_, { pathname }) => (pathname === '/health' ? Response.json({ ok: true }) : null);

const packServer =
  (folder: string): Service =>
  (request, { pathname }) =>
    serveFile(folder, pathname, request);

/** Answers all addresses that aren't files with the app's single page, which then shows the screen. */
const browserApp =
  (folder: string): Service =>
  async (request, { pathname }) => {
    const screen = pathname === '/' || request.headers.get('accept')?.includes('text/html');
    return (
      (await serveFile(folder, pathname, request)) ??
      (screen ? serveFile(folder, '/index.html', request) : null)
    );
  };

/** Null for a damaged address, and for a method that browsers refuse to send. */
function asRequest(incoming: IncomingMessage): Request | null {
  const { method = 'GET', url, headers } = incoming;
  const body =
    method === 'GET' || method === 'HEAD' ? undefined : (Readable.toWeb(incoming) as ReadableStream);
  const given = Object.entries(headers).map(([name, value]) => [name, String(value)] as [string, string]);
  try {
    const address = new URL(url ?? '/', `http://${headers.host ?? 'localhost'}`);
    return new Request(address, { method, headers: given, body, duplex: 'half' } as RequestInit);
  } catch {
    return null;
  }
}

async function send(response: Response, outgoing: ServerResponse) {
  outgoing.writeHead(response.status, { ...Object.fromEntries(response.headers), ...OPEN_TO_ALL });
  if (response.body) await pipeline(Readable.fromWeb(response.body as NodeReadableStream), outgoing);
  else outgoing.end();
}

/** With `npm run dev` the app has another address than its services. Safe, since they never read cookies. */
const OPEN_TO_ALL = {
  'access-control-allow-origin': '*',
  'access-control-allow-methods': 'GET, HEAD, POST, PUT, DELETE, OPTIONS',
  'access-control-allow-headers': '*',
};
