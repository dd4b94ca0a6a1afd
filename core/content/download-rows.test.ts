import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import {
  type DownloadRowView,
  initials,
  type ModelRowInput,
  modelRow,
  type PackRowInput,
  type PagesRowInput,
  packCounts,
  packRow,
  pagesRow,
} from './download-rows';
import { reciterPack } from './list';
import type { PackProgress } from './pack-downloads';

const MB = 1024 * 1024;
const i18n = createI18n();
const pack = { ...reciterPack('delmir-kasvel'), downloadBytes: 114 * MB };

/** The row in one line: its text, what a tap does, its remove button. */
const told = ({ detail, action, actionLabel, failed, removeLabel }: DownloadRowView) =>
  [detail, action !== 'none' && action, actionLabel, failed && 'failed', removeLabel]
    .filter(Boolean)
    .join(' | ');

const going = (status: PackProgress['status']) => ({
  progress: {
    pack: pack.id,
    status,
    done: 2,
    total: 10,
    bytesDone: 20 * MB,
    bytesTotal: 99 * MB,
    current: { name: '3.mp3', received: 5 * MB, bytes: 9 * MB },
    whole: true,
  },
});
const packInput: PackRowInput = {
  have: 0,
  bytesOnPhone: 0,
  missingBytes: 114 * MB,
  ...going('idle'),
  inUse: false,
  waitingWifi: false,
  freeBytes: 50 * MB,
  armed: false,
};
const some = { have: 14, bytesOnPhone: 14 * MB, missingBytes: 100 * MB };
const all = { have: 114, bytesOnPhone: 114 * MB, missingBytes: 0 };

test.each<[Partial<PackRowInput>, string]>([
  [{}, 'All 114 surahs · not on this phone | get | Get · 114 MB'],
  [some, '14 of 114 surahs on this phone · 14 MB | get | Get the other 100 · 100 MB | Remove'],
  [{ ...all, inUse: true }, 'All 114 surahs on this phone · 114 MB · in use | Remove'],
  [{ ...all, armed: true }, 'All 114 surahs on this phone · 114 MB | Tap again to remove 114 MB'],
  [{ ...some, ...going('checking') }, 'Getting ready… | stop'],
  [{ ...some, ...going('running') }, 'Downloading 14 of 114 · 25% · tap to stop | stop'],
  [{ ...some, waitingWifi: true }, 'Waiting for Wi-Fi · tap to download now | now | Remove'],
  [going('offline'), 'Stopped: no connection. Tap to try again. | retry | failed'],
  [
    { ...some, ...going('error') },
    'Stopped: the download failed. Tap to try again. | retry | failed | Remove',
  ],
  [
    { ...some, ...going('full'), freeBytes: 50 * MB },
    'Stopped: no room on this phone. Free up 145 MB, then tap to try again. | retry | failed | Remove',
  ],
  [
    { ...some, progress: { ...going('running').progress, whole: false } }, // a surah that is played
    '14 of 114 surahs on this phone · 14 MB | get | Get the other 100 · 100 MB | Remove',
  ],
  [{ ...all, ...going('error') }, 'All 114 surahs on this phone · 114 MB | Remove'],
])('a pack with %j', (facts, text) => {
  expect(told(packRow({ ...packInput, ...facts }, i18n))).toBe(text);
});

const pagesInput: PagesRowInput = {
  have: 151,
  total: 604,
  status: 'idle',
  online: null,
  bytes: 160 * MB,
  waitingWifi: false,
  freeBytes: null,
  armed: false,
};
test.each<[Partial<PagesRowInput>, string]>([
  [{}, '151 of 604 pages · each is fetched as you reach it | get | Get all · 120 MB | Remove'],
  [{ have: 604, armed: true }, 'All 604 pages on this phone | Tap again to remove 160 MB'],
  [{ status: 'running' }, 'Downloading · 151 of 604 pages · tap to stop | stop'],
  [{ status: 'failed' }, 'Stopped: the download failed. Tap to try again. | retry | failed | Remove'],
  [
    { have: 0, status: 'failed', online: false },
    'Stopped: no connection. Tap to try again. | retry | failed',
  ],
  [
    { status: 'full' },
    'Stopped: no room on this phone. Free up 120 MB, then tap to try again. | retry | failed | Remove',
  ],
])('the pages with %j', (facts, text) => {
  expect(told(pagesRow({ ...pagesInput, ...facts }, i18n))).toBe(text);
});

const modelInput: ModelRowInput = {
  phase: 'needed',
  missingBytes: 5 * MB,
  received: 2,
  total: 3,
  failure: null,
  waitingWifi: false,
  armed: false,
};
test.each<[Partial<ModelRowInput>, string]>([
  [{}, 'For Hifz · not on this phone | get | Get · 5 MB'],
  [{ waitingWifi: true }, 'Waiting for Wi-Fi · tap to download now | now'],
  [{ phase: 'offline', waitingWifi: true }, 'Waiting for Wi-Fi · tap to download now | now'],
  [{ phase: 'offline' }, 'For Hifz · no connection to look for it. Tap to look again. | retry | failed'],
  [
    { phase: 'offline', failure: 'other' },
    'Stopped: something went wrong. Tap to try again. | retry | failed',
  ],
  [{ phase: 'downloading' }, 'Downloading · 66% · it carries on if you leave'],
  [
    { phase: 'failed', failure: 'damaged' },
    'Stopped: a file came damaged. Tap to try again. | retry | failed',
  ],
  [{ phase: 'present', armed: true }, 'For Hifz · on this phone | Tap again to remove it'],
])('the listening model with %j', (facts, text) => {
  expect(told(modelRow({ ...modelInput, ...facts }, i18n))).toBe(text);
});

test('a pack is measured by its list of files, and before that by its size', () => {
  const here = (name: string) => ['1.mp3', 'bismillah.mp3'].includes(name);
  expect(packCounts(pack, here, null)).toEqual({ have: 1, bytesOnPhone: MB, missingBytes: 113 * MB });
  const files = [
    { name: '1.mp3', bytes: 10, sha256: '' },
    { name: '2.mp3', bytes: 200, sha256: '' },
    { name: 'bismillah.mp3', bytes: 1, sha256: '' },
  ];
  expect(packCounts(pack, here, files)).toEqual({ have: 1, bytesOnPhone: 11, missingBytes: 200 });
});

test.each([
  ['Idris Rovask', 'IR'],
  ['Delmir & Kasvel', 'DK'],
  ['Sahl bin Omar Al-Marouni', 'SO'],
  ['Al-Marouni', 'M'],
  ['إدريس', ''],
])('%s is marked %s', (voice, mark) => expect(initials(voice)).toBe(mark));
