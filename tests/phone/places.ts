import { Native } from './native';
import type { Permissions } from './permissions';

type Position = { latitude: number; longitude: number };

/** The phone's location, and the fences around it, which start a task of the closed app. */
export function makePlaces(permissions: Permissions) {
  let position: Position | null = null;
  /** The fences, by the task that runs when the phone crosses them. */
  const fences = new Map<string, object>();
  const finishedTasks: string[] = [];
  let tasks = new Native();
  const EVENT_NAME = 'TaskManager.executeTask';

  const expo = () => {
    tasks = new Native();
    return {
      ExpoLocation: {
        getForegroundPermissionsAsync: () => permissions.read('location'),
        getBackgroundPermissionsAsync: () => permissions.read('location'),
        getLastKnownPositionAsync: async () => position && { coords: position },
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
  };
  /** Moves the phone out of a task's fence. */
  const travel = (to: Position, taskName: string) => {
    position = to;
    permissions.give('location');
    tasks.emit(EVENT_NAME, { data: { eventType: 2 }, executionInfo: { taskName, eventId: taskName } });
  };
  return { expo, controls: { fences, finishedTasks, travel } };
}
