import type { Car } from './car.types';

export const car: Car | null = null;
