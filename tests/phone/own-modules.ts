import { createHash, createVerify } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { FlowSpec } from '@/core/reader/flow-spec';
import type { Shared } from './modules';

/** Records the calls of the app's own Android modules, and sends their events. */
export class OwnModules {
  /** The lock screen's content, with the surahs before and after. */
  nowPlaying: Record<string, unknown> | null = null;
  /** "held" while another player has the audio focus. */
  focus: 'free' | 'held' = 'free';
  readonly woken: string[] = [];
  /** The texts of the drawn ayahs. */
  readonly ayahs = new Set<string>();
  readonly byName: Record<string, InstanceType<Shared>>;

  constructor(shared: Shared) {
    const as = (own: object) => Object.assign(new shared(), own);
    this.byName = {
      VelmoCar: as({
        resume: () => null,
        voice: () => null,
        downloaded: () => false,
        downloadedClear() {},
        nowPlaying: (info: string) => {
          this.nowPlaying = info ? JSON.parse(info) : null;
        },
        browse: async () =>
          JSON.stringify([{ id: 'surah:2', title: 'Al-Baqara', subtitle: '', playable: true }]),
        search: async () => '[]',
        state: async () => '{}',
        play: async () => {
          throw new Error('Al-Baqara needs Wi-Fi');
        },
        control: async () => {},
        testAdhan: () => false,
      }),
      VelmoFocus: as({
        request: () => {
          this.focus = 'held';
          return 'granted';
        },
        release: () => {
          this.focus = 'free';
        },
      }),
      VelmoSound: as({}),
      VelmoText: as({
        measure: ({ text, lineHeight, words }: FlowSpec) => {
          this.ayahs.add(text);
          return { height: lineHeight, lines: 1, wordLines: words.map(() => 0), signRects: [] };
        },
      }),
      VelmoTv: as({
        wake: async (mac: string) => {
          this.woken.push(mac);
          return true;
        },
      }),
      VelmoUpdate: as({
        is24HourClock: () => true,
        verifyP256: (message: string, signature: string, publicKey: string) =>
          createVerify('SHA256')
            .update(message)
            .verify(
              { key: Buffer.from(publicKey, 'base64'), format: 'der', type: 'spki' },
              signature,
              'base64',
            ),
        sha256Async: async (address: string) =>
          createHash('sha256')
            .update(readFileSync(fileURLToPath(address)))
            .digest('hex'),
        signerMatches: () => true,
      }),
      VelmoWidgets: as({ redrawAt() {} }),
    };
  }

  tell = (name: string, event: string, news: object = {}) => this.byName[name].emit(event, news);
}
