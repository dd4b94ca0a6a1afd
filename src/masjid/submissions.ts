import { bytesToHex } from '@noble/hashes/utils.js';
import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import type { MasjidAdded } from '@/core/document/masjid';
import { isRecord, parseJson } from '@/core/json';
import { withMasjidSubmission } from '@/core/masjid/saved';
import {
  MASJID_CONFIG_URL,
  MASJID_SUBMISSIONS_URL,
  type MasjidSubmission,
  parseSubmissionConfig,
  SUBMISSION_DEVICE_HEADER,
  type SubmissionConfig,
  submissionFor,
} from '@/core/masjid/submission';
import { MINUTE_MS } from '@/core/numbers';
import { civilDateAt } from '@/core/prayer/civil-date';
import { randomBytes } from '@/src/platform/random';
import { getJson, request } from '@/src/platform/request';
import { settings } from '@/src/state/settings';
import { stored } from '@/src/state/stored';
import { dropPhoto, heldPhoto, photoBytes } from './photo';

const device = stored('velmo.masjid.device');
const pending = stored('velmo.masjid.pendingSubmission');
const TIMEOUT_MS = 15_000;
const PHOTO_TIMEOUT_MS = 120_000;
const CONFIG_FRESH_MS = 5 * MINUTE_MS;

/** The time at which a masjid was added identifies it: two can have the same name. */
type AddedAt = MasjidAdded['at'];

let running: { at: AddedAt; sent: Promise<boolean> } | null = null;

/**
 * Sends the masjid that the user added, if they share it, and its photo. True if the service has it by now. Calls in
 * the meantime get the same answer; another masjid waits for its turn.
 */
export async function sendAdded(): Promise<boolean> {
  const at = settings.read().masjid.added?.at;
  if (!at) return false;
  if (running?.at === at) return running.sent;
  const before = running?.sent;
  const mine = { at, sent: (before ?? Promise.resolve()).then(() => send(at)) };
  running = mine;
  return mine.sent.finally(() => {
    if (running === mine) running = null;
  });
}

async function send(at: AddedAt): Promise<boolean> {
  const now = settings.read();
  const { added } = now.masjid;
  if (added?.at !== at || !added.shared) return false;
  if (added.submission) {
    await sendPhoto(at, added.submission);
    return true;
  }
  const id = pendingId(at);
  if (!id) return false;
  const ids = { id, device: submissionDevice() };
  const photo = heldPhoto(at) !== null;
  const body = submissionFor(now, ids, await submissionConfig(), photo, civilDateAt(new Date()));
  if (!body) return false;
  const refusal = await postSubmission(body);
  if (refusal !== null) {
    if (refusal === 'exists') pending.update(() => '');
    return false;
  }
  // The id is kept until the masjid is marked as sent: on a full phone the next try must not make a second masjid.
  const marked = (later: Settings) =>
    later.masjid.added?.at === at ? withMasjidSubmission(later, id) : later;
  if (settings.update(marked)) pending.update(() => '');
  if (photo) await sendPhoto(at, id);
  return true;
}

/** Null if the service has accepted it, else the reason. */
async function postSubmission(submission: MasjidSubmission): Promise<string | null> {
  const { id } = submission;
  const headers = { 'Content-Type': 'application/json' };
  try {
    const options = { method: 'POST', headers, body: JSON.stringify(submission) };
    const { status, text } = await request(MASJID_SUBMISSIONS_URL, options, TIMEOUT_MS);
    const answer = parseJson(text);
    const told = isRecord(answer) ? answer : {};
    if ((status === 200 || status === 201) && told.id === id) {
      log('masjid-submitted', { id, status, photo: submission.photo, times: submission.times !== null });
      return null;
    }
    const reason = typeof told.error === 'string' && told.error ? told.error : `http-${status}`;
    log('masjid-submit-refused', { id, status, reason });
    return reason;
  } catch (error) {
    log('masjid-submit-error', { error: String(error) });
    return 'network';
  }
}

/** Whether the photo needs no further try: it has arrived, or will never be accepted. */
const isSettled = (status: number) => status === 201 || (status >= 400 && status < 500 && status !== 429);

async function sendPhoto(at: AddedAt, id: string) {
  try {
    const body = await photoBytes(at);
    if (!body) return;
    const headers = {
      'Content-Type': 'application/octet-stream',
      [SUBMISSION_DEVICE_HEADER]: submissionDevice(),
    };
    const upload = { method: 'PUT', headers, body };
    const { status } = await request(`${MASJID_SUBMISSIONS_URL}/${id}/photo`, upload, PHOTO_TIMEOUT_MS);
    log('masjid-photo-upload', { id, status });
    if (isSettled(status)) dropPhoto(at);
  } catch (error) {
    log('masjid-photo-upload-error', { error: String(error) });
  }
}

let known: { config: SubmissionConfig; at: number } | undefined;

/** What the service wants to be sent. As little as possible if it can't be reached. */
export async function submissionConfig(): Promise<SubmissionConfig> {
  if (known && Date.now() - known.at < CONFIG_FRESH_MS) return known.config;
  const { body, error } = await getJson(MASJID_CONFIG_URL);
  const config = parseSubmissionConfig(error ? null : body);
  if (error) log('masjid-config-error', { error });
  else known = { config, at: Date.now() };
  return config;
}

/** A random id of this phone, by which the service limits how much a phone can send. */
function submissionDevice(): string {
  const known = device.read();
  if (/^[0-9a-f]{32}$/.test(known)) return known;
  const made = bytesToHex(randomBytes(16));
  device.update(() => made);
  return made;
}

/** Kept until the masjid has arrived: a second try after a lost answer must not make a second masjid. */
function pendingId(at: AddedAt): string | null {
  const [id, of] = pending.read().split(' ');
  if (of === at && /^[0-9a-f]{12}$/.test(id)) return id;
  const made = bytesToHex(randomBytes(6));
  return pending.update(() => `${made} ${at}`) ? made : null;
}
