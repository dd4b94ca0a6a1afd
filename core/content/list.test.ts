import { afterEach, expect, test, vi } from 'vitest';
import { isReciter } from '@/core/other-devices/known-ids';
import { createI18n } from '@/core/text/i18n';
import { isBuiltInText } from './built-in-texts';
import {
  contentList,
  isAddedContent,
  onContentList,
  quranLayers,
  quranPacks,
  reciterPack,
  reciters,
  resetContentList,
  scriptLayers,
  setContentCatalog,
} from './list';
import type { CatalogContent, CatalogLayer, CatalogPack } from './merge';
import { contentName } from './names';
import { isContentId } from './terms';

const PHONE = { platform: 'phone', app: 400, needs: ['rtl'] } as const;

const voice = (id: string, more: Partial<CatalogPack> = {}): CatalogPack => ({
  ...reciters()[1],
  id,
  ...more,
});
const text = (id: string, more: Partial<CatalogLayer> = {}): CatalogLayer => ({
  ...(quranLayers().find((layer) => layer.id === 'en') as CatalogLayer),
  id,
  ...more,
});
const apply = (catalog: Partial<CatalogContent>) =>
  setContentCatalog({ packs: [], layers: [], ...catalog }, PHONE);
const ids = (entries: readonly { id: string }[]) => entries.map((entry) => entry.id);

/** Some builds lack the third and the last. */
const OWN = ['ar', 'ar-madinah', 'ar-indopak', 'en-translit', 'en', 'ur', 'ur-roman'].filter(isBuiltInText);

afterEach(resetContentList);

test('without a catalog the app has its own voices and texts', () => {
  expect(ids(contentList().packs)).toEqual(['rovask', 'delmir-kasvel', 'ur-tolan']);
  expect(ids(quranLayers())).toEqual(OWN);
  expect(ids(scriptLayers())).toEqual(OWN.filter((id) => id.startsWith('ar-')));
  expect([...contentList().packs, ...quranLayers()].every((entry) => isContentId(entry.id))).toBe(true);
  expect(reciterPack('delmir').id).toBe('delmir-kasvel');
  expect([isReciter('delmir'), isReciter('ur-tolan'), isReciter(7)]).toEqual([true, false, false]);
});

const later = { minApp: { phone: 401 } };

test('a catalog adds what this build can use and holds back the rest', () => {
  apply({
    packs: [
      voice('new-voice', { needs: ['rtl'], minApp: { phone: 400, tv: 999 }, data: {} }),
      voice('later', later),
      voice('stranger', { needs: ['smell'], minApp: { phone: 999 } }),
      voice('rovask', { voice: 'Someone else' }),
      voice('inside', { location: 'bundled' }),
    ],
    layers: [text('fr'), text('ar-new', { kind: 'arabic' }), text('ar-tajweed'), text('newer', later)],
  });
  const { added, held, data, packs } = contentList();
  expect(added).toEqual([
    { id: 'new-voice', of: 'pack' },
    { id: 'fr', of: 'layer' },
  ]);
  expect(held.map(({ id, why }) => [id, why])).toEqual([
    ['later', 'app'],
    ['stranger', 'needs'],
    ['newer', 'app'],
  ]);
  const named = [...quranLayers(), ...quranPacks(), held[2].meta].map((layer) => [
    layer.id,
    contentName(layer, createI18n()),
  ]);
  expect(Object.fromEntries(named)).toMatchObject({
    ar: 'Uthmani',
    'ar-madinah': 'Madinah Mushaf',
    'en-translit': 'English',
    en: 'English · Saheeh International',
    ur: 'Urdu · Maududi',
    'ur-tolan': 'Urdu · Yusuf Tolan',
    fr: text('fr').name,
    newer: text('newer').name,
  });
  expect([...data.packs]).toEqual([['new-voice', {}]]);
  expect(packs.at(-1)).toEqual(voice('new-voice'));
  expect(reciterPack('rovask').voice).not.toBe('Someone else');
  expect([isAddedContent('pack', 'new-voice'), isAddedContent('layer', 'new-voice')]).toEqual([true, false]);
});

test('a catalog withdraws all but the default voice and the Arabic texts', () => {
  apply({
    packs: [voice('delmir-kasvel', { state: 'withdrawn' })],
    gone: { packs: ['rovask', 'unknown'], layers: ['ar', 'ar-madinah', 'en'] },
  });
  expect(ids(contentList().packs)).toEqual(['rovask', 'ur-tolan']);
  expect(ids(quranLayers())).toEqual(OWN.filter((id) => id !== 'en'));
  expect(ids(contentList().withdrawn)).toEqual(['delmir-kasvel', 'unknown', 'en']);
  expect(reciterPack('delmir').id).toBe('rovask');
});

test('every listener hears of a change, even after one that fails', () => {
  const leave = onContentList(() => {
    leave();
    throw new Error('broken screen');
  });
  const heard = vi.fn();
  onContentList(heard);
  expect(() => apply({})).toThrow('broken screen');
  expect(heard).toHaveBeenCalledWith(contentList());
  apply({});
  expect(heard).toHaveBeenCalledTimes(2);
});
