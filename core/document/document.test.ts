import { expect, test } from 'vitest';
import { FARD } from '@/core/prayer/terms';
import { defaultSettings } from './document';

test('every default document is whole and its own', () => {
  const settings = defaultSettings();
  expect(settings).toEqual(defaultSettings());
  expect(settings).toMatchObject({
    schemaVersion: 3,
    setupComplete: false,
    location: { label: 'Chicago, Illinois', lat: 41.85, lng: -87.65 },
    quran: {
      translation: 'en',
      lastTranslation: 'en',
      script: 'ar-madinah',
      resume: null,
      sizes: { arabic: 30, translit: 15.5, translation: 18 },
    },
  });
  for (const record of [settings.adjustments, settings.adhan.sound, settings.adhan.enabled]) {
    expect(Object.keys(record)).toEqual([...FARD]);
  }
  expect(sharedRecords(settings, defaultSettings())).toEqual([]);
});

function sharedRecords(one: object, other: object): string[] {
  return Object.entries(one).flatMap(([key, value]) => {
    const twin = (other as Record<string, unknown>)[key];
    if (typeof value !== 'object' || value === null) return [];
    return value === twin ? [key] : sharedRecords(value, twin as object).map((path) => `${key}.${path}`);
  });
}
