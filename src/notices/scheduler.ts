import { type ArmedAdhan, adhansDueNow, LATE_MS, rememberCalls } from '@/core/adhan/calls';
import {
  type AdhanPlanInput,
  type AdhanPlanSettings,
  planAdhanNotices,
  planRunsOutNotice,
} from '@/core/adhan/plan';
import { log } from '@/core/document/log';
import type { DeviceRecords } from '@/core/document/records';
import type { EditableDocument } from '@/core/document/stored-document';
import { diffNotices, noticeFingerprint } from '@/core/notices/diff';
import { type NoticeData, type NoticeKind, noticeKindOf, type PlannedNotice } from '@/core/notices/notices';
import { DAY_MS, MINUTE_MS } from '@/core/numbers';
import { type CivilDate, civilDateAt } from '@/core/prayer/civil-date';
import type { I18n } from '@/core/text/i18n';
import type { Notice, Notices } from '@/src/platform/notices.types';
import { adhanChannel, CHANNEL, OLD_SILENT_CHANNEL } from './channels';

export type NoticePhone = {
  notices: Notices;
  device: Pick<EditableDocument<DeviceRecords>, 'read'>;
  /** The adhans that the phone was asked to call, and those that it has called. */
  plan: EditableDocument<ArmedAdhan[]>;
  called: EditableDocument<readonly string[]>;
  exactAlarmsAllowed: () => Promise<boolean>;
  /** Whether the build has `AwakeNotices.kt`. Without it the phone drops notices while the app is starting or busy. */
  hasOwnModule: boolean;
  now: () => Date;
};

/** How long a slow phone takes to start the app. */
const STARTING_MS = 10_000;
/** After this time an adhan that the phone hasn't shown would only mislead. */
const SHOW_LATE_MS = 10 * MINUTE_MS;

/**
 * Keeps the phone's pending notices up to date. Jobs run one after the other, so that none sees half of another's work.
 * If the phone refuses a call, only that notice is missing; the job then fails, and can be run again.
 */
export function makeScheduler({
  notices,
  plan,
  called,
  device: records,
  exactAlarmsAllowed,
  hasOwnModule,
  now,
}: NoticePhone) {
  /**
   * How this run has armed each notice. What an earlier run armed is armed again: Android drops the alarms of an app
   * that was stopped by force, and still lists its notices as pending.
   */
  const armed = new Map<string, string>();
  /** When the app started. The phone may have dropped notices that fell due shortly before. */
  const startedAt = Number(now());
  /** The adhans among them that are still to be shown. Null before the first job. */
  let missed: readonly ArmedAdhan[] | null = null;
  /** When each notice was last shown late, by its id. */
  const shownLate = new Map<string, number>();
  /** The day before which the old notices were removed. */
  let removedBefore: CivilDate | null = null;
  let hasChannels = false;
  let lastJob: Promise<unknown> = Promise.resolve();

  function runInOrder<Result>(job: () => Promise<Result>): Promise<Result> {
    const turn = lastJob.then(job);
    lastJob = turn.catch(() => {});
    return turn;
  }

  async function ensureChannels({ t }: I18n) {
    if (hasChannels) return;
    for (const channel of Object.values(CHANNEL)) {
      await notices.setChannel({ ...channel, name: t(channel.name) });
    }
    hasChannels = true;
    await notices.deleteChannel(OLD_SILENT_CHANNEL).catch((error) => log('adhan-old-channel', error));
  }

  /**
   * Schedules the wanted notices, cancels all others of these kinds, and updates `pending`. New notices come first, so
   * that an interrupted run leaves too many rather than too few. Returns the first error, after trying everything.
   */
  async function apply(owns: NoticeKind[], wanted: PlannedNotice[], pending: Set<string>, i18n: I18n) {
    const exact = await exactAlarmsAllowed();
    const { cancel, schedule, dropped } = diffNotices({ owns, wanted, pending, armed, exact });
    if (dropped.length) log('notices-over-share', dropped);
    const refusals: unknown[] = [];
    const attempt = async (call: Promise<void>) => {
      try {
        await call;
        return true;
      } catch (error) {
        refusals.push(error);
        return false;
      }
    };
    if (wanted.length) await attempt(ensureChannels(i18n));
    for (const notice of schedule) {
      armed.delete(notice.id);
      if (!(await attempt(notices.schedule(toPhoneNotice(notice))))) continue;
      armed.set(notice.id, noticeFingerprint(notice, exact));
      pending.add(notice.id);
    }
    for (const id of cancel) if (await attempt(notices.cancel(id))) pending.delete(id);
    return refusals[0];
  }

  /** Shows the adhans that fell due while the app was starting. If the phone refuses, the next job tries again. */
  async function showMissed(fired: readonly ArmedAdhan[], input: AdhanPlanInput) {
    // At each prayer the phone may start the app for the widgets, without a screen. It then shows the adhan by itself.
    // Only the time tells: a screen has most likely opened if the first job comes right after the start.
    const mayMiss = !hasOwnModule && Number(input.now) < startedAt + STARTING_MS;
    missed ??= fired.filter(({ at }) => mayMiss && at > startedAt - STARTING_MS && at <= startedAt);
    for (const { key, at } of missed) {
      const then = { ...input, now: new Date(at - 1), played: () => false };
      // In a city to the west the same adhan is still to come.
      const notice = planAdhanNotices(then).find(
        (planned) => planned.id === key && Number(planned.at) === at,
      );
      if (!notice) continue;
      await ensureChannels(input.i18n);
      await showLate(toPhoneNotice(notice));
    }
    missed = [];
  }

  /** Shows a notice that the phone didn't show in its time, unless it has come by now. */
  async function showLate(notice: Notice) {
    const { id, at = 0 } = notice;
    // The busy app may hear only now that the phone has dropped an earlier showing.
    const isOutdated = at < (shownLate.get(id) ?? 0);
    if (isOutdated || at <= Number(now()) - SHOW_LATE_MS || (await notices.shown()).includes(id)) return;
    const shownAt = Number(now());
    await notices.schedule({ ...notice, at: undefined });
    shownLate.set(id, shownAt);
    log('notice-shown-late', id);
  }

  /**
   * Removes the notices of past days, once a day. While 25 stand, Android shows no other one of the app, not even an
   * adhan. The notice that asks to open the app stays until the adhans are planned again: without it nobody learns why
   * none comes any more.
   */
  async function removeOld() {
    const yesterday = civilDateAt(new Date(Number(now()) - DAY_MS));
    if (removedBefore === yesterday) return;
    const isOld = (id: string) => {
      const [day = yesterday] = /\d{4}-\d{2}-\d{2}/.exec(id) ?? [];
      // Those of earlier days were removed by an earlier call.
      return day < yesterday && day >= (removedBefore ?? '') && noticeKindOf(id) !== 'runsOut';
    };
    const dismiss = (id: string) => notices.dismiss(id).catch((error) => log('old-notice-stays', error));
    try {
      // All at once, since an adhan that has to be shown late waits for this.
      await Promise.all((await notices.shown()).filter(isOld).map(dismiss));
      removedBefore = yesterday;
    } catch (error) {
      log('old-notices-stay', error);
    }
  }

  return {
    /** Plans the adhans of the coming week again, even if notices are switched off: the user may allow them later. */
    scheduleAdhans: (settings: AdhanPlanSettings, i18n: I18n): Promise<void> =>
      runInOrder(async () => {
        const pending = new Set((await notices.pending()).keys());
        const exact = await exactAlarmsAllowed();
        const device = records.read();
        const at = now();
        const { location, setupComplete } = settings;

        const before = plan.read();
        const fired = before.filter((adhan) => adhan.at <= Number(at) && !pending.has(adhan.key));
        const played = rememberCalls(called, fired, at, location);
        const input = { settings, now: at, i18n, notificationsOn: setupComplete, device, played };
        const notShown = await showMissed(fired, input).catch((error: unknown) => error);
        const adhans = planAdhanNotices(input);

        const waiting = setupComplete ? before.filter(({ key }) => pending.has(key)) : [];
        const sounding = adhansDueNow(waiting, adhans, { ...input, exact });
        for (const { key } of sounding) pending.delete(key);
        const toCome = adhans.filter(({ id }) => sounding.every(({ key }) => key !== id));

        const wanted = [...toCome, ...planRunsOutNotice(input, adhans)];
        const refusal = (await apply(['adhan', 'runsOut'], wanted, pending, i18n)) ?? notShown;
        const standing = toCome.filter(({ id }) => armed.has(id));
        // Where the phone refused a change, the alarm before it still rings.
        const unchanged = before.filter(
          ({ key }) => pending.has(key) && !standing.some(({ id }) => id === key),
        );
        const rang = fired.map(({ key, sound }) => `${key} ${sound}`);
        log('adhan-planned', { rang, armed: standing.length, next: standing[0]?.at });
        plan.update(() => [
          // The player asks for them as their sound begins, a moment after the notice has come.
          ...fired.filter((adhan) => adhan.at > Number(at) - MINUTE_MS),
          ...sounding,
          ...unchanged,
          ...standing.map(({ id, at, sound }) => ({
            key: id,
            at: Number(at),
            sound,
            lat: location.lat,
            lng: location.lng,
          })),
        ]);
        await removeOld();
        if (refusal) throw refusal;
        const runOut = (await notices.shown()).filter((id) => noticeKindOf(id) === 'runsOut');
        await Promise.all(runOut.map(notices.dismiss));
      }),

    /** For background tasks: the open app does it by itself. */
    removeOldNotices: (): Promise<void> => runInOrder(removeOld),

    /** Replaces all notices of this kind, but leaves those that are due: the phone is about to show them, or late. */
    scheduleNotices: (kind: NoticeKind, planAt: (now: Date) => PlannedNotice[], i18n: I18n): Promise<void> =>
      runInOrder(async () => {
        const pendingAt = await notices.pending();
        const pending = new Set(pendingAt.keys());
        const at = now();
        for (const due of planAt(new Date(Number(at) - LATE_MS.inexact))) {
          if (due.at <= at && pendingAt.get(due.id) === Number(due.at)) pending.delete(due.id);
        }
        const refusal = await apply([kind], planAt(at), pending, i18n);
        if (refusal) throw refusal;
      }),

    /** Shows a notice that the phone has dropped. */
    showDropped: (notice: Notice): Promise<void> =>
      runInOrder(() => showLate(notice)).catch((error) => log('notice-dropped', error)),

    /** Shows a notice at once, without a sound. */
    postQuietNotice: (id: string, title: string, body: string, i18n: I18n): Promise<void> =>
      runInOrder(async () => {
        await notices.dismiss(id).catch(() => {});
        await ensureChannels(i18n);
        const data: NoticeData = { key: id, kind: 'placeMoved', silent: true };
        await notices.schedule({
          id,
          title,
          body,
          data,
          channel: CHANNEL.gentle.id,
          sound: null,
          vibration: null,
        });
      }).catch((error) => log('quiet-notice-failed', error)),
  };
}

/** Whether a notice is heard while the app is open. */
export const isAudible = ({ silent, sound }: Partial<NoticeData>) => !silent || sound === 'vibrate';

function toPhoneNotice({
  id,
  kind,
  at,
  title,
  body,
  category,
  prayer,
  silent,
  sound,
}: PlannedNotice): Notice {
  const channel = prayer ? adhanChannel(prayer, sound) : CHANNEL.gentle;
  const data: NoticeData = { key: id, kind, silent, ...(prayer && { prayer, sound }) };
  return {
    id,
    title,
    body,
    data,
    category,
    at: Number(at),
    channel: channel.id,
    sound: channel.sound,
    vibration: channel.vibration,
  };
}
