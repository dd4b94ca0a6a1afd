import {
  parseMasjidSubmission,
  SUBMISSION_DEVICE_HEADER,
  SUBMISSION_MAX_BYTES,
  SUBMISSION_PHOTO_MAX_BYTES,
} from '@/core/masjid/submission';
import { readBody } from './body';
import { errorResponse, type Service } from './service';

/** The most that one phone may send until the server restarts. */
const SENT_MAX = 20;

/** Receives masjids that users add, and keeps them until the server stops. Nobody reviews them here. */
export function masjidSubmissions(): Service {
  const held = new Map<string, { device: string; photo: boolean }>();

  const take = async (request: Request) => {
    const body = await readBody(request, SUBMISSION_MAX_BYTES);
    if (!body) return errorResponse(413, 'too-large');
    const sent = parseMasjidSubmission(read(body));
    if (!sent) return errorResponse(400, 'invalid');
    const { id, device } = sent;
    const known = held.get(id);
    if (known) return known.device === device ? Response.json({ id }) : errorResponse(409, 'exists');
    if ([...held.values()].filter((each) => each.device === device).length >= SENT_MAX) {
      return errorResponse(429, 'too-many');
    }
    held.set(id, { device, photo: false });
    return Response.json({ id }, { status: 201 });
  };

  const takePhoto = async (request: Request, id: string) => {
    const known = held.get(id);
    if (known?.device !== request.headers.get(SUBMISSION_DEVICE_HEADER))
      return errorResponse(404, 'not found');
    if (known.photo) return errorResponse(409, 'exists');
    const body = await readBody(request, SUBMISSION_PHOTO_MAX_BYTES);
    if (!body?.length) return errorResponse(body ? 400 : 413, body ? 'empty' : 'too-large');
    known.photo = true;
    return Response.json({ id }, { status: 201 });
  };

  return (request, { pathname }) => {
    if (pathname === '/v1/config') return Response.json({ shareTypedTimes: true });
    if (pathname === '/v1/submissions' && request.method === 'POST') return take(request);
    const [, id] = /^\/v1\/submissions\/([0-9a-f]{12})\/photo$/.exec(pathname) ?? [];
    return id && request.method === 'PUT' ? takePhoto(request, id) : null;
  };
}

function read(body: Buffer): unknown {
  try {
    return JSON.parse(body.toString());
  } catch {
    return null;
  }
}
