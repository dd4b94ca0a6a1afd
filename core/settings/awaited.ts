/**
 * Settings, doors and lines of the settings tab that belong to areas the app doesn't have yet. They stay out of sight,
 * with every group and screen that holds nothing else. When an area is there, take its line away and they appear.
 */
const AWAITED = {
  car: ['car', 'carDownloads', 'adhanInCar'],
} satisfies Record<string, string[]>;

const hidden = new Set(Object.values(AWAITED).flat());

export const isAwaited = (id: string) => hidden.has(id);
