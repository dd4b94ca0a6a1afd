import * as Phone from 'expo-location';
import { defineTask, isTaskRegisteredAsync } from 'expo-task-manager';
import type { GeoPoint } from '@/core/prayer/geo';
import type { Location, LocationPermission } from './location.types';

type FenceData = { eventType?: Phone.GeofencingEventType };

const accuracy = Phone.Accuracy.Balanced;

export const location = {
  permission: async () => answer(await Phone.getForegroundPermissionsAsync()),
  askPermission: async () => answer(await Phone.requestForegroundPermissionsAsync()),
  permissionWhileClosed: async () => answer(await Phone.getBackgroundPermissionsAsync()),
  askPermissionWhileClosed: async () => answer(await Phone.requestBackgroundPermissionsAsync()),

  lastKnown: async (maxAge) => {
    const fix = await Phone.getLastKnownPositionAsync({ maxAge });
    return fix && point(fix);
  },
  current: async (ask) =>
    point(await Phone.getCurrentPositionAsync({ accuracy, mayShowUserSettingsDialog: ask })),
  watch: async (distanceInterval, notify) => {
    const watch = await Phone.watchPositionAsync({ accuracy, distanceInterval }, (fix) => notify(point(fix)));
    return () => watch.remove();
  },
  namesAt: async ({ lat, lng }) => {
    const [place] = await Phone.reverseGeocodeAsync({ latitude: lat, longitude: lng });
    return place && { city: place.city ?? '', subregion: place.subregion ?? '', region: place.region ?? '' };
  },

  defineFence: (task, run) => {
    defineTask<FenceData>(task, ({ data, error }) => {
      if (error) return run({ error: error.message });
      return run({ crossed: data?.eventType === Phone.GeofencingEventType.Enter ? 'in' : 'out' });
    });
  },
  hasFence: isTaskRegisteredAsync,
  drawFence: async (task, { id, lat, lng, metres }) => {
    // Otherwise the library would draw none, and not say so.
    if (!(await Phone.hasServicesEnabledAsync())) throw new Error('The location is off');
    await Phone.startGeofencingAsync(task, [
      {
        identifier: id,
        latitude: lat,
        longitude: lng,
        radius: metres,
        notifyOnEnter: false,
        notifyOnExit: true,
      },
    ]);
  },
  removeFence: Phone.stopGeofencingAsync,
} satisfies Location;

function answer(given: Phone.LocationPermissionResponse): LocationPermission {
  const { granted, canAskAgain, android } = given;
  return { granted, canAskAgain, precise: !android || android.accuracy === 'fine' };
}

const point = ({ coords }: Phone.LocationObject): GeoPoint => ({
  lat: coords.latitude,
  lng: coords.longitude,
});
