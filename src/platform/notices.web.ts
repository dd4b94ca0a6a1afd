import * as v from 'valibot';
import { listOf } from '@/core/document/fields';
import { log } from '@/core/document/log';
import { clamp } from '@/core/numbers';
import { Subscribers } from '@/core/subscribers';
import { claimSound } from './claim-sound';
import { type Notice, type NoticeResponse, type Notices, PLAIN_TAP } from './notices.types';

type Waiting = Notice & { at: number };

/** Stores the planned notices, so that they survive a reload. */
const KEY = 'velmo-browser.notices';
/** A browser's timer can wait at most 24 days. */
const LONGEST_MS = 2 ** 31 - 1;

const shown = new Map<string, Notification>();
const sounding = new Map<string, HTMLAudioElement>();
const subscribers = new Subscribers<[NoticeResponse]>();
let isHeard: (data: Notice['data']) => boolean = () => true;
let timer = 0;

export const notices = {
  permission: async () => answer(permissionNow()),
  askPermission: async () => {
    const asked = permissionNow() === 'default' ? await Notification.requestPermission() : permissionNow();
    return answer(asked);
  },

  setChannel: async () => {},
  deleteChannel: async () => {},
  setCategory: async () => {},

  schedule: async (notice) => {
    if (notice.at === undefined) return show(notice);
    keep([...waiting().filter(({ id }) => id !== notice.id), { ...notice, at: notice.at }]);
  },
  cancel: async (id) => keep(waiting().filter((notice) => notice.id !== id)),
  dismiss: async (id) => {
    shown.get(id)?.close();
    sounding.get(id)?.pause();
  },
  pending: async () => new Map(waiting().map(({ id, at }) => [id, at])),
  shown: async () => [...shown.keys()],

  whileOpen: (heard) => {
    isHeard = heard;
    // Drops notices that were due while the page was closed, as a phone does that was off.
    try {
      keep(waiting().filter(({ at }) => at > Date.now()));
    } catch (error) {
      log('notices-not-kept', error);
    }
  },
  onResponse: subscribers.add,
} satisfies Notices;

const permissionNow = () => ('Notification' in window ? Notification.permission : 'denied');

const answer = (given: NotificationPermission) => ({
  granted: given === 'granted',
  canAskAgain: given === 'default',
});

const waitingForm = v.looseObject({ id: v.string(), at: v.number(), title: v.string(), body: v.string() });

/** Empty if the stored text is damaged or the browser refuses access, so that the app still starts. */
function waiting(): Waiting[] {
  try {
    return v.parse(
      listOf(waitingForm),
      JSON.parse(localStorage.getItem(KEY) ?? '[]'),
    ) as unknown as Waiting[];
  } catch {
    return [];
  }
}

function keep(all: Waiting[]) {
  localStorage.setItem(KEY, JSON.stringify(all));
  clearTimeout(timer);
  if (!all.length) return;
  const next = Math.min(...all.map(({ at }) => at)) - Date.now();
  timer = window.setTimeout(showDue, clamp(next, 0, LONGEST_MS));
}

function showDue() {
  const due = waiting().filter(({ at }) => at <= Date.now());
  keep(waiting().filter(({ at }) => at > Date.now()));
  due.forEach(show);
}

function show({ id, title, body, data, sound }: Notice) {
  if (permissionNow() !== 'granted') return;
  const date = Date.now();
  const heard = isHeard(data);
  // A browser has one sound for all notices, so the page plays the right one itself.
  const notice = new Notification(title, { body, tag: id, silent: !heard || sound !== null });
  shown.set(id, notice);
  if (heard && sound) play(id, sound);
  notice.onclick = (event) => {
    window.focus();
    sounding.get(id)?.pause();
    // Set by browsers that show buttons.
    const actionIdentifier = (event as Event & { action?: string }).action || PLAIN_TAP;
    const response = {
      actionIdentifier,
      notification: { date, request: { identifier: id, content: { data } } },
    };
    subscribers.notify(response);
  };
}

function play(id: string, sound: string) {
  const audio = new Audio(`/sounds/${sound}`);
  sounding.set(id, audio);
  claimSound(() => audio.pause());
  audio.play().catch(() => {}); // the browser refuses until the user has touched the page
}
