import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import { extname, join, normalize } from 'node:path';
import { Readable } from 'node:stream';

const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gz': 'application/gzip',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.m4a': 'audio/mp4',
  '.mjs': 'text/javascript; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

/** Matches file names with the bundler's hash. Such a file never changes. */
const HASHED = /[.-][0-9a-f]{32}\b/;

/** Answers with a file of a folder, in the requested compression and range. Null if there is no such file. */
export async function serveFile(folder: string, path: string, request: Request): Promise<Response | null> {
  const place = inside(folder, path);
  if (!place) return null;
  const wanted = request.headers.get('range');
  const packed = wanted ? null : await packedFacts(place, request.headers.get('accept-encoding') ?? '');
  const found = packed ?? (await facts(place));
  if (!found) return null;

  const headers = new Headers({
    'content-type': TYPES[extname(place)] ?? 'application/octet-stream',
    'cache-control': HASHED.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache',
    'accept-ranges': 'bytes',
    vary: 'accept-encoding',
    etag: found.tag,
  });
  if (packed) headers.set('content-encoding', packed.encoding);
  if (request.headers.get('if-none-match') === found.tag) return new Response(null, { status: 304, headers });

  const part = wanted ? stretch(wanted, found.size) : { start: 0, end: found.size - 1 };
  if (!part) {
    headers.set('content-range', `bytes */${found.size}`);
    return new Response(null, { status: 416, headers });
  }
  headers.set('content-length', String(part.end - part.start + 1));
  if (wanted) headers.set('content-range', `bytes ${part.start}-${part.end}/${found.size}`);
  const empty = request.method === 'HEAD' || found.size === 0;
  const body = empty ? null : (Readable.toWeb(createReadStream(found.place, part)) as ReadableStream);
  return new Response(body, { status: wanted ? 206 : 200, headers });
}

/** The file for a URL path. Null for hidden files and for paths that lead out of the folder. */
function inside(folder: string, path: string): string | null {
  try {
    const plain = normalize(decodeURIComponent(path));
    return /(^|[/\\])\./.test(plain) ? null : join(folder, plain);
  } catch {
    return null; // malformed URL
  }
}

/** The smallest compressed version of a file that the client accepts. */
async function packedFacts(place: string, accepted: string) {
  for (const [encoding, ending] of [
    ['br', '.br'],
    ['gzip', '.gz'],
  ]) {
    const found = accepted.split(/[\s,;]+/).includes(encoding) && (await facts(place + ending));
    if (found) return { ...found, encoding };
  }
  return null;
}

async function facts(place: string) {
  const found = await stat(place).catch(() => null);
  if (!found?.isFile()) return null;
  return { place, size: found.size, tag: `"${found.size.toString(36)}-${found.mtimeMs.toString(36)}"` };
}

/** Reads "bytes=0-99", "bytes=100-" or "bytes=-100" as first and last byte. Null if the file has no such range. */
function stretch(range: string, size: number) {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(range) ?? [];
  if (!from && !to) return null;
  const start = from ? Number(from) : Math.max(0, size - Number(to));
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
  return start <= end ? { start, end } : null;
}
