import { requireOptionalNativeModule } from 'expo';
import type { Car } from './car.types';

/** Null in a build without the app's own Android module, `modules/car`. */
export const car: Car | null = requireOptionalNativeModule<Car>('VelmoCar');

/** The same module, or null in a build that can't show what the phone plays. */
export const phoneControls = car?.nowPlaying ? car : null;
