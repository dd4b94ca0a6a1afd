import { createHash, randomUUID, webcrypto } from 'node:crypto';
import app from '@/app.json';
import { addressOf } from './build';
import { loadFont } from './screen/fonts';

/** Modules without habits worth a file of their own. */
export function makePlainModules() {
  /** The shared texts, and the addresses of the shared files. */
  const shared: string[] = [];
  const expo = () => ({
    ExponentConstants: { manifest: JSON.stringify(app.expo), executionEnvironment: 'bare' },
    ExpoLocalization: {
      getLocales: () => [
        { languageTag: 'en-GB', languageCode: 'en', regionCode: 'GB', textDirection: 'ltr' },
      ],
      getCalendars: () => [{ calendar: 'gregory', timeZone: 'Europe/London', uses24hourClock: true }],
    },
    ExpoAsset: {
      /** The files of the build are there already. */
      downloadAsync: async (address: string, hash: string | null) => (hash ? addressOf(hash) : address),
    },
    ExpoFontLoader: {
      getLoadedFonts: () => [],
      loadAsync: async (family: string, address: string) => loadFont(family, address),
    },
    ExpoCrypto: {
      getRandomValues: webcrypto.getRandomValues.bind(webcrypto),
      randomUUID,
      digestAsync: undefined, // missing on Android, too
      digest: (_: string, output: Uint8Array, data: Uint8Array) =>
        output.set(createHash('sha256').update(data).digest()),
    },
    ExpoSharing: {
      isAvailableAsync: undefined, // missing on Android, too
      shareAsync: async (address: string) => void shared.push(address),
    },
  });
  const turbo = () => ({
    ShareModule: { share: async ({ message }: { message: string }) => void shared.push(message) },
  });
  return { expo, turbo, controls: { shared } };
}
