import type { Device } from './device';
import { Native } from './native';
import type { Permissions } from './permissions';

type Position = { latitude: number; longitude: number };
type Region = Position & { radius: number };

const [EVENT_NAME, LEFT] = ['TaskManager.executeTask', 2];
/** How long the phone takes to notice that it has left a fence. */
const NOTICED_MS = 5000;
/** How long tasks wait for the app's code (`TaskManagerModule.kt`: `OnStartObserving`). */
const QUEUED_MS = 1000;
/** How long code that was loaded for a task stays after it (`TaskService.java`: `notifyTaskFinished`). */
const LINGERS_MS = 2000;

/**
 * The phone's location, and the fences around it, which start a task of the closed app (`GeofencingTaskConsumer.kt`). One
 * that can't be watched is accepted without a word. Each start of the process draws them anew, and one that the phone
 * has left is then reported again.
 */
export function makePlaces(device: Device, permissions: Permissions) {
  const { clock } = device;
  let position: Position | null = null;
  let isLocationOn = true;
  /** The fences, by the task that runs when the phone leaves them. */
  const fences = new Map<string, Region>();
  /** Those that the phone watches. */
  const watched = new Set<string>();
  const finishedTasks: string[] = [];
  const running = new Set<string>();
  let tasks: Native | null = null;
  let isLoadedForTask = false;
  let isProcessNew = true;
  let lastEvent = 0;

  const runTask = (taskName: string, news: { data?: object; error?: object }) => {
    lastEvent += 1;
    const eventId = String(lastEvent);
    running.add(eventId);
    const isLoaded = device.app.isRunning;
    isLoadedForTask ||= !isLoaded;
    const tell = () => tasks?.emit(EVENT_NAME, { ...news, executionInfo: { taskName, eventId } });
    device.app.whenLoaded(() => {
      if (isLoaded) tell();
      else clock.after(QUEUED_MS, tell);
      clock.after(0, () => device.keepTimers('fence', running.size > 0));
    });
  };
  const finishTask = (taskName: string, eventId: string) => {
    finishedTasks.push(taskName);
    running.delete(eventId);
    if (running.size > 0) return;
    device.keepTimers('fence', false);
    clock.after(LINGERS_MS, () => {
      if (running.size > 0 || !isLoadedForTask) return;
      isLoadedForTask = false;
      if (!device.app.hasWindow) device.app.unload();
    });
  };

  /** Reports the fences that the phone has left, each once. */
  const look = () => {
    for (const task of watched) {
      const fence = fences.get(task);
      if (!fence || !position || metresBetween(fence, position) <= fence.radius) continue;
      watched.delete(task);
      clock.after(
        NOTICED_MS,
        () => fences.get(task) === fence && runTask(task, { data: { eventType: LEFT } }),
      );
    }
  };
  const watch = (task: string) => {
    if (isLocationOn && permissions.has('location')) watched.add(task);
    else watched.delete(task);
    look();
  };
  const mustBeAllowed = () => {
    if (!permissions.has('location')) throw new Error('Not authorized to use background location services');
  };
  const where = async () => position && isLocationOn && { coords: position };

  const expo = () => {
    tasks = new Native();
    if (isProcessNew) for (const task of fences.keys()) watch(task);
    isProcessNew = false;
    return {
      ExpoLocation: {
        getForegroundPermissionsAsync: () => permissions.read('location'),
        requestForegroundPermissionsAsync: () => permissions.ask('location'),
        requestBackgroundPermissionsAsync: () => permissions.ask('location'),
        getBackgroundPermissionsAsync: () => permissions.read('location'),
        getLastKnownPositionAsync: where,
        getCurrentPositionAsync: where,
        hasServicesEnabledAsync: async () => isLocationOn,
        startGeofencingAsync: async (task: string, { regions }: { regions: Region[] }) => {
          mustBeAllowed();
          fences.set(task, regions[0]);
          watch(task);
        },
        stopGeofencingAsync: async (task: string) => {
          mustBeAllowed();
          fences.delete(task);
        },
      },
      ExpoTaskManager: Object.assign(tasks, {
        EVENT_NAME,
        isTaskRegisteredAsync: async (task: string) => fences.has(task),
        notifyTaskFinishedAsync: async (task: string, { eventId }: { eventId: string }) =>
          finishTask(task, eventId),
      }),
    };
  };
  const end = (withProcess: boolean) => {
    tasks = null;
    isLoadedForTask = false;
    isProcessNew ||= withProcess;
    running.clear();
  };
  return {
    expo,
    end,
    turnOff: () => watched.clear(),
    unlock: () => [...fences.keys()].forEach(watch),
    controls: {
      fences,
      finishedTasks,
      /** Takes the phone to another place, where its clock may follow another zone. */
      travel(to: Position, zone = device.zone) {
        position = to;
        device.zone = zone;
        look();
      },
      /** Turns the phone's location on or off, which drops its fences. */
      turnLocation(isOn: boolean) {
        isLocationOn = isOn;
        if (isOn) return;
        for (const task of watched) runTask(task, { error: { message: 'Geofencing not available.' } });
        watched.clear();
      },
    },
  };
}

const EARTH_METRES = 6_371_000;
const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** Good enough for fences: the Earth is flat that far. */
const metresBetween = (one: Position, other: Position) =>
  EARTH_METRES *
  Math.hypot(
    radians(other.latitude - one.latitude),
    radians(other.longitude - one.longitude) * Math.cos(radians(one.latitude)),
  );
