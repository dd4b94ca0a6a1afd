import * as v from 'valibot';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@/core/numbers';
import { type CatalogEnvelope, type CatalogKeys, catalogToVerify } from './envelope';
import { contentList, setContentCatalog } from './list';
import type { ContentAbilities } from './merge';
import { acceptCatalog, type CatalogPayload, type CatalogRefusal } from './payload';

export type CatalogChannel = 'live' | 'test';

/** "picker": the user opened a list of content, which checks for a new catalog sooner than the daily check. */
export type CatalogReason = 'daily' | 'picker';

export type CatalogResult = 'throttled' | 'dropped' | 'unreachable' | 'unchanged' | 'accepted' | Refusal;
type Refusal = 'envelope' | 'key' | 'channel' | CatalogRefusal;

/** `update` returns whether the change was saved. */
type Kept<Value> = { read(): Value; update(change: (now: Value) => Value): boolean };

export type CatalogPorts = {
  /** Null if the server has no such text. */
  getText(url: string): Promise<string | null>;
  /** Whether the key signed the payload. The signature has the envelope's form. */
  verify(payload: string, signature: string, key: string): boolean;
  /** For each channel the signed text of its catalog, or "", and its stamps. */
  kept: Record<CatalogChannel, { text: Kept<string>; stamps: Kept<CatalogStamps> }>;
  now(): number;
  log(event: string, detail: object): void;
};

export type CatalogOptions = {
  abilities: ContentAbilities;
  /** The address of the pack server. */
  base: string;
  keys?: CatalogKeys;
  channel?: CatalogChannel;
  /** Called when the content list has changed. */
  data?: { forgetRefused(): void; sweep(): void };
};

export const CATALOG_DAILY_MS = DAY_MS;
export const CATALOG_RETRY_MS = HOUR_MS;
export const CATALOG_PICKER_MS = 10 * MINUTE_MS;
/** A request that takes longer is given up when the next one is made. */
export const CATALOG_FETCH_DEADLINE_MS = MINUTE_MS;

const PATHS = { live: 'catalog/v1/quran.json', test: 'catalog/v1/quran-test.json' };

/** Changes each hour, so that no cache keeps an old catalog for long. */
export const catalogUrl = (base: string, channel: CatalogChannel, now: number) =>
  `${base.replace(/\/$/, '')}/${PATHS[channel]}?t=${Math.floor(now / HOUR_MS)}`;

/** When the server last answered, last failed, and last sent an accepted catalog; and the highest serial so far. */
export type CatalogStamps = v.InferOutput<typeof catalogStamps>;
const moment = v.fallback(v.pipe(v.number(), v.finite(), v.minValue(0)), 0);
export const catalogStamps = v.fallback(
  v.object({
    answered: moment,
    failed: moment,
    accepted: moment,
    serial: v.fallback(v.pipe(v.number(), v.integer(), v.minValue(0)), -1),
  }),
  { answered: 0, failed: 0, accepted: 0, serial: -1 },
);

type Held = { text: string; payload: string; catalog: CatalogPayload };

/**
 * Keeps the catalog of a channel up to date: checks the stored copy at each start, downloads a new one when due, and
 * adds its content to the app's own. A catalog that fails a check changes nothing.
 */
export class CatalogKeeper {
  private channel: CatalogChannel;
  private accepted: Held | null = null;
  private started = false;
  private applied = false;
  private running: { began: number; result: Promise<CatalogResult> } | null = null;
  /** Counts the requests: only the answer to the latest one is used, and none after a change of the channel. */
  private requestNumber = 0;

  constructor(
    private readonly ports: CatalogPorts,
    private readonly options: CatalogOptions,
  ) {
    this.channel = options.channel ?? 'live';
  }

  /** Adds the stored catalog to the content list. */
  start() {
    if (!this.started) this.load();
  }

  setChannel(channel: CatalogChannel) {
    if (channel === this.channel) return;
    this.channel = channel;
    this.letGo();
    this.load();
  }

  state() {
    const { answered, accepted } = this.stamps();
    return {
      channel: this.channel,
      serial: this.accepted?.catalog.serial ?? null,
      issued: this.accepted?.catalog.issued ?? null,
      acceptedAt: (this.accepted && accepted) || null,
      checkedAt: answered || null,
    };
  }

  /** Asks the server if a check is due. Calls during a request share its result. */
  async refresh(reason: CatalogReason): Promise<CatalogResult> {
    this.start();
    const { running } = this;
    if (running && this.ports.now() - running.began < CATALOG_FETCH_DEADLINE_MS) return running.result;
    if (running) {
      this.letGo();
      this.unreachable(running.began);
    }
    if (!(running && reason === 'picker') && !this.isDue(reason)) return 'throttled';
    return this.ask();
  }

  private isDue(reason: CatalogReason) {
    const { answered, failed } = this.stamps();
    const now = this.ports.now();
    // A moment in the future was noted before the clock was set back.
    const since = (moment: number, least: number) => moment > now || now - moment >= least;
    if (reason === 'picker') return since(Math.max(answered, failed), CATALOG_PICKER_MS);
    return since(answered, CATALOG_DAILY_MS) && since(failed, CATALOG_RETRY_MS);
  }

  private ask() {
    const { channel, ports, options } = this;
    const question = ++this.requestNumber;
    const began = ports.now();
    const answer = async () => {
      const text = await ports.getText(catalogUrl(options.base, channel, began)).catch(() => null);
      if (question !== this.requestNumber) {
        ports.log('content-catalog-dropped', { channel });
        return 'dropped';
      }
      this.letGo();
      return text === null ? this.unreachable(ports.now()) : this.handleAnswer(text);
    };
    this.running = { began, result: answer() };
    return this.running.result;
  }

  private letGo() {
    this.running = null;
    this.requestNumber++;
  }

  private unreachable(at: number) {
    this.stamp({ failed: at });
    return this.refuse('server', 'unreachable');
  }

  private handleAnswer(text: string): CatalogResult {
    const now = this.ports.now();
    this.stamp({ answered: now });
    if (text === this.accepted?.text) return 'unchanged';
    const highest = this.stamps().serial;
    const read = this.check(text, Math.max(highest, this.accepted?.catalog.serial ?? -1));
    if (read === this.accepted) return 'unchanged';
    if ('refused' in read) return this.refuse('server', read.refused);
    this.kept.text.update(() => text);
    this.stamp({ accepted: now, serial: read.catalog.serial });
    this.accept(read, 'server');
    return 'accepted';
  }

  /** Checks the stored copy like a new one: the phone's store may have been tampered with. */
  private load() {
    this.started = true;
    this.accepted = null;
    const text = this.kept.text.read();
    const read = text === '' ? null : this.check(text);
    if (read && !('refused' in read)) return this.accept(read, 'copy');

    if (this.applied) this.apply(null);
    if (!read) return this.sweep();
    this.refuse('copy', read.refused);
    this.kept.text.update(() => '');
    this.stamp({ answered: 0, failed: 0 }); // so that the next check is due at once
  }

  private check(text: string, leastSerial = 0): Held | { refused: Refusal } {
    const signed = catalogToVerify(text, this.options.keys);
    if ('refused' in signed) return signed;
    const { payload } = signed.envelope;
    if (payload === this.accepted?.payload) return this.accepted;
    const verdict = acceptCatalog(payload, this.isSigned(signed), leastSerial);
    if ('refused' in verdict) return verdict;
    const { catalog } = verdict;
    // A test catalog has a higher serial, which would block the live one.
    if (catalog.channel && catalog.channel !== this.channel) return { refused: 'channel' };
    return { text, payload, catalog };
  }

  private isSigned({ envelope, key }: { envelope: CatalogEnvelope; key: string }) {
    try {
      return this.ports.verify(envelope.payload, envelope.signature, key) === true;
    } catch {
      return false;
    }
  }

  private accept(held: Held, from: 'copy' | 'server') {
    this.accepted = held;
    const { serial, issued } = held.catalog;
    this.ports.log('content-catalog-accepted', { channel: this.channel, from, serial, issued });
    this.apply(held.catalog);
    this.sweep();
  }

  private refuse<Why extends string>(from: 'copy' | 'server', why: Why) {
    this.ports.log('content-catalog-refused', { channel: this.channel, from, why });
    return why;
  }

  private apply(catalog: CatalogPayload | null) {
    this.applied = catalog !== null;
    try {
      setContentCatalog(catalog ?? undefined, this.options.abilities);
      const { refused } = contentList();
      if (refused.length > 0) this.ports.log('content-entries-refused', refused);
    } catch (error) {
      this.ports.log('content-catalog-listener-failed', { error: String(error) });
    }
  }

  /** Deletes data that the new content list no longer names, and allows refused files another try. */
  private sweep() {
    this.options.data?.forgetRefused();
    this.options.data?.sweep();
  }

  private get kept() {
    return this.ports.kept[this.channel];
  }

  private stamps = () => this.kept.stamps.read();

  private stamp(news: Partial<CatalogStamps>) {
    this.kept.stamps.update((now) => ({ ...now, ...news }));
  }
}
