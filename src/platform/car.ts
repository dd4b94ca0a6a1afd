import { requireOptionalNativeModule } from 'expo';
import type { Car } from './car.types';

/** Null in a build without the app's own Android module, `modules/car`. */
export const car: Car | null = requireOptionalNativeModule<Car>('VelmoCar');

/** The same module, where it also has a place for what the phone plays. */
export const phoneControls = car?.nowPlaying ? car : null;
