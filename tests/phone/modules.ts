import { createHash, randomUUID, webcrypto } from 'node:crypto';
import * as disk from 'node:fs';
import { fileURLToPath, pathToFileURL } from 'node:url';
import app from '@/app.json';
import { now } from '../kit';
import { WINDOW } from './screen';

/** The native base class of objects that a library shares with JavaScript. */
export type Shared = new () => { emit(event: string, ...news: unknown[]): void };

export type Notice = {
  identifier: string;
  content: Record<string, unknown>;
  trigger: { type?: string; timestamp?: number; channelId: string };
};

/** Records what the app did with the phone. */
export class Phone {
  readonly notices = new Map<string, Notice>();
  readonly channels = new Map<string, Record<string, unknown>>();
  /** The ids of the notices that stand on the phone. */
  readonly standing = new Set<string>();
  /** The ids of the notices that the app has removed. */
  readonly dismissed: string[] = [];
  /** Taps a notice, or one of its buttons. */
  tapNotice: (identifier: string, button?: string) => void = () => {};
  /** Drops a notice that falls due, because the open app hasn't answered for it in time. */
  drop: (notice: Notice) => void = () => {};
  /** The played sounds, in order. */
  readonly played: string[] = [];
  /** The app's settings for its sounds. */
  audioMode: Record<string, unknown> | null = null;
  /** The titles on the lock screen, in order. */
  readonly lockScreen: string[] = [];
  /** The phone's location. Null without the permission. */
  position: { latitude: number; longitude: number } | null = null;
  /** The fences, by the task that runs when the phone crosses them. */
  readonly fences = new Map<string, object>();
  /** The addresses of the shared files. */
  readonly shared: string[] = [];
  /** The planned countdowns. */
  readonly countdowns = new Set<string>();
  /** Runs one of the app's background tasks. */
  startTask: (name: string, data: object) => void = () => {};
  readonly finishedTasks: string[] = [];

  /** `folder` is for files, `texts` are the key-value stores; requests go to `services`. */
  constructor(
    readonly folder: string,
    readonly texts: Map<string, string>,
    readonly services: string,
  ) {}
}

/** The native modules that the tests need. All others exist but do nothing. */
export const modulesOf = (phone: Phone, shared: Shared): Record<string, object> => ({
  ExponentConstants: { manifest: JSON.stringify(app.expo), executionEnvironment: 'bare' },
  ExpoLocalization: {
    getLocales: () => [{ languageTag: 'en-GB', languageCode: 'en', regionCode: 'GB', textDirection: 'ltr' }],
    getCalendars: () => [{ calendar: 'gregory', timeZone: 'Europe/London', uses24hourClock: true }],
  },
  ExpoFontLoader: { getLoadedFonts: () => [] },
  ExpoCrypto: {
    getRandomValues: webcrypto.getRandomValues.bind(webcrypto),
    randomUUID,
    digestAsync: undefined, // missing on Android, too
    digest: (_: string, output: Uint8Array, data: Uint8Array) =>
      output.set(createHash('sha256').update(data).digest()),
  },
  ExpoSecureStore: { getValueWithKeySync: () => null },
  ExpoNetwork: Object.assign(new shared(), {
    getNetworkStateAsync: async () => ({ type: 'WIFI', isConnected: true }),
  }),
  ...following(phone, shared),
  ExpoSharing: {
    isAvailableAsync: undefined, // missing on Android, too
    shareAsync: async (address: string) => void phone.shared.push(address),
  },
  ExpoCamera: { getCameraPermissionsAsync: refused },
  ExpoNotificationsHandlerModule: droppingNotices(phone, shared),
  ExpoNotificationsEmitter: noticeTaps(phone, shared),
  ...notifications(phone),
  ExpoSQLite: keyValueStore(phone),
  FileSystem: fileSystem(phone, shared),
  ExpoFetchModule: network(phone, shared),
  ExpoAudio: sound(phone, shared),
});

/** Modules only for development, and the router's own controls, which the app leaves out. */
export const MISSING = /^(ExpoGo|ExpoUpdates|ExpoObserve|EXDevLauncher|ExpoUI)$/;

const granted = async () => ({ status: 'granted', granted: true, canAskAgain: true });
const refused = async () => ({ status: 'denied', granted: false, canAskAgain: true });

function following(phone: Phone, shared: Shared) {
  const { fences, finishedTasks } = phone;
  const tasks = new shared();
  const EVENT_NAME = 'TaskManager.executeTask';
  phone.startTask = (taskName, data) =>
    tasks.emit(EVENT_NAME, { data, executionInfo: { taskName, eventId: taskName } });
  const permission = () => (phone.position ? granted() : refused());
  return {
    ExpoLocation: {
      getForegroundPermissionsAsync: permission,
      getBackgroundPermissionsAsync: permission,
      getLastKnownPositionAsync: async () => phone.position && { coords: phone.position },
      hasServicesEnabledAsync: async () => true,
      startGeofencingAsync: async (task: string, { regions }: { regions: object[] }) =>
        void fences.set(task, regions[0]),
      stopGeofencingAsync: async (task: string) => void fences.delete(task),
    },
    ExpoTaskManager: Object.assign(tasks, {
      EVENT_NAME,
      isTaskRegisteredAsync: async (task: string) => fences.has(task),
      notifyTaskFinishedAsync: async (task: string) => void finishedTasks.push(task),
    }),
  };
}

function droppingNotices(phone: Phone, shared: Shared) {
  const handler = new shared();
  phone.drop = ({ identifier: id, trigger, content: { vibrate, sound, ...words } }) => {
    const content = { ...words, vibrationPattern: vibrate, sound: sound ? 'custom' : null };
    const request = { identifier: id, trigger, content };
    handler.emit('onHandleNotificationTimeout', { id, notification: { date: trigger.timestamp, request } });
  };
  return handler;
}

function noticeTaps(phone: Phone, shared: Shared) {
  const taps = new shared();
  phone.tapNotice = (identifier, button = 'expo.modules.notifications.actions.DEFAULT') => {
    const content = { data: phone.notices.get(identifier)?.content.data };
    taps.emit('onDidReceiveNotificationResponse', {
      actionIdentifier: button,
      notification: { date: now(), request: { identifier, content, trigger: {} } },
    });
  };
  return Object.assign(taps, { getLastNotificationResponse: () => null });
}

const notifications = (phone: Phone) => ({
  ExpoNotificationPermissionsModule: { getPermissionsAsync: granted, requestPermissionsAsync: granted },
  ExpoNotificationPresenter: {
    getPresentedNotificationsAsync: async () =>
      [...phone.standing].map((identifier) => ({ request: { identifier, content: {} } })),
    dismissNotificationAsync: async (id: string) => {
      phone.standing.delete(id);
      phone.dismissed.push(id);
    },
  },
  ExpoNotificationChannelManager: {
    setNotificationChannelAsync: async (id: string, channel: Record<string, unknown>) =>
      void phone.channels.set(id, channel),
  },
  ExpoNotificationScheduler: {
    getAllScheduledNotificationsAsync: async () =>
      [...phone.notices.values()].map(({ trigger: { timestamp, ...trigger }, ...notice }) => ({
        ...notice,
        trigger: { ...trigger, value: timestamp },
      })),
    cancelScheduledNotificationAsync: async (id: string) => void phone.notices.delete(id),
    scheduleNotificationAsync: async (
      identifier: string,
      content: Notice['content'],
      trigger: Notice['trigger'],
    ) => {
      phone.notices.set(identifier, { identifier, content, trigger });
      return identifier;
    },
  },
});

/** Understands the few SQL statements of expo-sqlite's key-value store. */
function keyValueStore({ texts }: Phone) {
  class NativeDatabase {
    initSync() {}
    execSync() {}
    prepareSync(statement: NativeStatement, sentence: string) {
      statement.sentence = sentence.trim();
    }
  }
  class NativeStatement {
    sentence = '';
    private answer: unknown[][] = [];
    runSync(_: NativeDatabase, values: Record<string, string>) {
      const [key, value] = Object.values(values);
      const held = texts.get(key);
      this.answer = [];
      if (this.sentence.startsWith('INSERT')) texts.set(key, value);
      else if (this.sentence.startsWith('DELETE')) texts.delete(key);
      else if (this.sentence.startsWith('PRAGMA')) this.answer = [[0]];
      else if (held !== undefined) this.answer = [[held]];
      return { lastInsertRowId: 0, changes: 1, firstRowValues: this.answer[0] ?? [] };
    }
    getColumnNamesSync() {
      return [this.sentence.startsWith('PRAGMA') ? 'user_version' : 'value'];
    }
    getAllSync() {
      return this.answer;
    }
    stepSync() {
      return this.answer.shift();
    }
    resetSync() {}
    finalizeSync() {}
  }
  return { NativeDatabase, NativeStatement, defaultDatabaseDirectory: '/databases' };
}

function fileSystem({ folder, services }: Phone, shared: Shared) {
  const root = pathToFileURL(folder).href;
  class Entry extends shared {
    uri: string;
    constructor(...parts: (string | Entry)[]) {
      super();
      const [first, ...others] = parts.map((part) => (part instanceof Entry ? part.uri : part));
      this.uri = [first.replace(/\/$/, ''), ...others.map(encodeURI)].join('/');
    }
    get path() {
      return fileURLToPath(this.uri);
    }
    get exists() {
      return disk.existsSync(this.path);
    }
    validatePath() {}
    delete() {
      disk.rmSync(this.path, { recursive: true });
    }
  }
  class FileSystemFile extends Entry {
    get size() {
      return disk.statSync(this.path).size;
    }
    textSync() {
      return disk.readFileSync(this.path, 'utf8');
    }
    async text() {
      return this.textSync();
    }
    async bytes() {
      return new Uint8Array(disk.readFileSync(this.path));
    }
    write(content: string | Uint8Array) {
      return disk.writeFileSync(this.path, content);
    }
    moveSync(to: Entry) {
      return disk.renameSync(this.path, to.path);
    }
    open() {
      const whole = disk.readFileSync(this.path);
      return {
        offset: 0,
        close() {},
        readBytes(length: number) {
          return new Uint8Array(whole.subarray(this.offset, this.offset + length));
        },
      };
    }
  }
  class FileSystemDirectory extends Entry {
    create() {
      return disk.mkdirSync(this.path, { recursive: true });
    }
    listAsRecords() {
      const entries = disk.readdirSync(this.path, { withFileTypes: true });
      return entries.map((entry) => ({ isDirectory: entry.isDirectory(), uri: `${this.uri}/${entry.name}` }));
    }
  }
  class FileSystemDownloadTask extends shared {
    private readonly ended = new AbortController();
    async pause() {
      this.ended.abort();
    }
    async start(address: string, to: Entry) {
      const answer = await fetch(atHome(address, services), { signal: this.ended.signal });
      if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
      disk.writeFileSync(to.path, new Uint8Array(await answer.arrayBuffer()));
      return to.uri;
    }
    release() {}
  }
  return {
    FileSystemFile,
    FileSystemDirectory,
    FileSystemDownloadTask,
    FileSystemUploadTask: shared,
    documentDirectory: root,
    cacheDirectory: `${root}/cache`,
    availableDiskSpace: 10 ** 10,
  };
}

/** Replaces the default address of the services, which never exists. */
const atHome = (address: string, services: string) => address.replace('https://velmo.example', services);

function network({ services }: Phone, shared: Shared) {
  class NativeResponse extends shared {
    answer = new Response();
    addListener() {}
    get _rawHeaders() {
      return [...this.answer.headers];
    }
    get status() {
      return this.answer.status;
    }
    get url() {
      return this.answer.url;
    }
    arrayBuffer() {
      return this.answer.arrayBuffer();
    }
    text() {
      return this.answer.text();
    }
    async startStreaming() {
      return new Uint8Array(await this.answer.arrayBuffer());
    }
  }
  class NativeRequest extends shared {
    private readonly ended = new AbortController();
    constructor(private readonly response: NativeResponse) {
      super();
    }
    async start(address: string, { method, headers }: RequestInit, body: BodyInit | null) {
      const { signal } = this.ended;
      this.response.answer = await fetch(atHome(address, services), { method, headers, body, signal });
    }
    cancel() {
      return this.ended.abort();
    }
  }
  return { NativeResponse, NativeRequest };
}

/** A player whose sounds all last a moment. */
function sound(phone: Phone, shared: Shared) {
  const SECONDS = 0.3;
  class AudioPlayer extends shared {
    playing = false;
    currentTime = 0;
    readonly duration = SECONDS;
    private end: ReturnType<typeof setTimeout> | undefined;
    private source = '';
    replace({ uri }: { uri: string }) {
      this.source = uri;
      this.currentTime = 0;
      setTimeout(() => this.news());
    }
    play() {
      this.playing = true;
      phone.played.push(decodeURI(this.source.slice(this.source.lastIndexOf('/') + 1)));
      this.news();
      this.end = setTimeout(() => {
        this.playing = false;
        this.news({ didJustFinish: true, playbackState: 'ended' });
      }, SECONDS * 1000);
    }
    pause() {
      clearTimeout(this.end);
      this.playing = false;
    }
    async seekTo(seconds: number) {
      this.currentTime = seconds;
    }
    setPlaybackRate() {}
    setActiveForLockScreen(_: boolean, { title }: { title: string }) {
      phone.lockScreen.push(title);
    }
    updateLockScreenMetadata({ title }: { title: string }) {
      phone.lockScreen.push(title);
    }
    clearLockScreenControls() {}
    remove() {}
    release() {
      this.pause();
    }
    private news(more: object = {}) {
      const { playing, currentTime } = this;
      const state = { isLoaded: true, duration: SECONDS, isBuffering: false, playbackState: 'ready' };
      this.emit('playbackStatusUpdate', { ...state, playing, currentTime, ...more });
    }
  }
  const setAudioModeAsync = async (mode: Record<string, unknown>) => {
    phone.audioMode = mode;
  };
  return { AudioPlayer, setAudioModeAsync, getRecordingPermissionsAsync: granted };
}

/** React Native's own modules. */
export const turboModulesOf = (
  { countdowns }: Phone,
  closed: boolean,
  problem: (text: string) => void,
): Record<string, object> => {
  const window = { width: WINDOW.width, height: WINDOW.height, scale: 3, fontScale: 1 };
  const constants = {
    PlatformConstants: { Version: 34, reactNativeVersion: { major: 0, minor: 86 } },
    DeviceInfo: { Dimensions: { window, screen: window } },
    AppState: { initialAppState: closed ? 'background' : 'active' },
    SourceCode: {},
    StatusBarManager: {},
    I18nManager: {},
  };
  return {
    ...Object.fromEntries(
      Object.entries(constants).map(([name, own]) => [name, { getConstants: () => own }]),
    ),
    IntentAndroid: { getInitialURL: async () => null },
    NativeMicrotasksCxx: { queueMicrotask },
    NativePerformanceCxx: { now: () => performance.now() },
    ExceptionsManager: { reportException: ({ message }: { message: string }) => problem(message) },
    Onnxruntime: {
      install() {
        throw new Error('dlopen failed: library "libonnxruntimejsi.so" not found');
      },
    },
    NotifeeApiModule: {
      getConstants: () => ({ ANDROID_API_LEVEL: 34 }),
      getNotificationSettings: async () => ({ authorizationStatus: 1, android: { alarm: 1 } }),
      createChannel: async () => {},
      getTriggerNotificationIds: async () => [...countdowns],
      getDisplayedNotifications: async () => [],
      createTriggerNotification: async ({ id }: { id: string }) => void countdowns.add(id),
      cancelNotification: async (id: string) => void countdowns.delete(id),
    },
  };
};
