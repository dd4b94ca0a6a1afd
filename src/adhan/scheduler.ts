import { loadArmed, rememberCalls, saveArmed, soundingNow } from '@/core/adhan/calls';
import { diffNotices, howArmed } from '@/core/adhan/notice-diff';
import type { NoticeData, NoticeKind, PlannedNotice } from '@/core/adhan/notices';
import { planAdhanNotices, planRunsOutNotice } from '@/core/adhan/plan';
import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import { loadDeviceRecords } from '@/core/document/records';
import type { KeyValueStore } from '@/core/document/split-store';
import type { I18n } from '@/core/text/i18n';
import { adhanChannel, CHANNEL, RETIRED_CHANNELS } from '@/src/adhan/channels';
import type { Notice, Notices } from '@/src/platform/notices.types';

export type NoticePhone = {
  notices: Notices;
  store: KeyValueStore;
  exactAlarmsAllowed: () => boolean;
  now: () => Date;
};

/**
 * Keeps the phone's pending notices as they are wanted. The jobs run one after the other, so that none sees the half
 * done work of another. A call that the phone refuses costs its own notice only; the job then fails, to be run again.
 */
export function makeScheduler({ notices, store, exactAlarmsAllowed, now }: NoticePhone) {
  /**
   * How this run has armed each notice. What an earlier run armed is armed again: Android drops the alarms of an app
   * that was stopped by force, and still lists its notices as pending.
   */
  const armed = new Map<string, string>();
  let channelsStand = false;
  let lastJob: Promise<unknown> = Promise.resolve();

  function inTurn<Result>(job: () => Promise<Result>): Promise<Result> {
    const turn = lastJob.then(job);
    lastJob = turn.catch(() => {});
    return turn;
  }

  async function makeChannels({ t }: I18n) {
    if (channelsStand) return;
    for (const channel of Object.values(CHANNEL)) {
      await notices.setChannel({ ...channel, name: t(channel.name) });
    }
    channelsStand = true;
    for (const id of RETIRED_CHANNELS) {
      await notices.deleteChannel(id).catch((error) => log('adhan-old-channel', error));
    }
  }

  /** Gives the first refusal, after everything else was done. */
  async function apply(
    owns: NoticeKind[],
    wanted: PlannedNotice[],
    pending: ReadonlySet<string>,
    i18n: I18n,
  ) {
    const exact = exactAlarmsAllowed();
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
    for (const id of cancel) await attempt(notices.cancel(id));
    if (wanted.length) await attempt(makeChannels(i18n));
    for (const notice of schedule) {
      armed.delete(notice.id);
      if (await attempt(notices.schedule(noticeOf(notice)))) armed.set(notice.id, howArmed(notice, exact));
    }
    return refusals[0];
  }

  return {
    /** Plans the adhans of the coming week anew. */
    scheduleAdhans: (settings: Settings, i18n: I18n): Promise<void> =>
      inTurn(async () => {
        const notificationsOn = settings.setupComplete && (await notices.permission()).granted;
        const pending = new Set(await notices.pending());
        const device = loadDeviceRecords(store);
        const at = now();
        const { location } = settings;

        const before = loadArmed(store);
        const come = before.filter((adhan) => adhan.at <= Number(at) && !pending.has(adhan.key));
        const played = rememberCalls(store, come, at, location);
        const input = { settings, now: at, i18n, notificationsOn, device, played };
        const adhans = planAdhanNotices(input);

        const waiting = notificationsOn ? before.filter(({ key }) => pending.has(key)) : [];
        const sounding = soundingNow(waiting, adhans, input);
        for (const { key } of sounding) pending.delete(key);
        const toCome = adhans.filter(({ id }) => sounding.every(({ key }) => key !== id));

        const wanted = [...toCome, ...planRunsOutNotice(input, adhans)];
        const refusal = await apply(['adhan', 'runsOut'], wanted, pending, i18n);
        const standing = toCome.filter(({ id }) => armed.has(id));
        try {
          saveArmed(store, [
            ...sounding,
            ...standing.map(({ id, at, sound }) => ({
              key: id,
              at: Number(at),
              sound,
              lat: location.lat,
              lng: location.lng,
            })),
          ]);
        } catch (error) {
          log('adhan-plan-save-failed', error);
        }
        if (refusal) throw refusal;
      }),

    /** Puts these in the place of all other notices of the kind. */
    scheduleNotices: (kind: NoticeKind, planned: PlannedNotice[], i18n: I18n): Promise<void> =>
      inTurn(async () => {
        const refusal = await apply([kind], planned, new Set(await notices.pending()), i18n);
        if (refusal) throw refusal;
      }),

    /** Shows a notice at once, without a sound. */
    postQuietNotice: (id: string, title: string, body: string, i18n: I18n): Promise<void> =>
      inTurn(async () => {
        await notices.dismiss(id).catch(() => {});
        await makeChannels(i18n);
        const data: NoticeData = { key: id, kind: 'placeMoved', silent: true };
        await notices.schedule({ id, title, body, data, channel: CHANNEL.gentle.id, sound: null });
      }).catch((error) => log('quiet-notice-failed', error)),
  };
}

/** Whether a notice is heard while the app is open. */
export const isHeard = ({ silent, sound }: Partial<NoticeData>) => !silent || sound === 'vibrate';

function noticeOf({ id, kind, at, title, body, category, prayer, silent, sound }: PlannedNotice): Notice {
  const channel = prayer ? adhanChannel(prayer, sound) : CHANNEL.gentle;
  const data: NoticeData = { key: id, kind, silent, ...(prayer && { prayer, sound }) };
  return { id, title, body, data, category, at: Number(at), channel: channel.id, sound: channel.sound };
}
