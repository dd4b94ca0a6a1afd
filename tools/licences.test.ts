// @vitest-environment node
import { beforeAll, expect, test } from 'vitest';
import { licences } from './licences.mjs';

let text = '';
beforeAll(() => {
  text = licences([
    './src/shell/fonts.ts',
    './node_modules/valibot/dist/index.mjs',
    './node_modules/@expo-google-fonts/jost/400Regular/Jost_400Regular.ttf',
    './node_modules/expo-router/build/index.js',
    './node_modules/standard-navigation/lib/index.js',
  ]);
});

test.each([
  ['a package in the bundle', 'Copyright (c) Fabian Hiller'],
  ['a font', 'The Jost Project Authors'],
  ['a package that has only native code', 'expo-image-loader'],
  ['a package that the documents were made of', 'Copyright (c) 2020 Quran-Center'],
  ['a package with the licence of its project', 'expo-router'],
  ['a package without a licence text', 'standard-navigation 0.0.5\n\nMIT (its package has no licence text)'],
  ['data that is no package', 'GeoNames'],
])('the licence texts name %s', (_, words) => {
  expect(text).toContain(words);
});

test('the licence texts leave out what the app doesn’t contain', () => {
  expect(text).not.toMatch(/typescript|vitest|Before a public release/);
});
