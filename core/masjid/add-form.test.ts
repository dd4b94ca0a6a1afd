import { describe, expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import {
  emptyForm,
  firstMissing,
  formDraft,
  formHasContent,
  type MasjidAddFields,
  sendsNote,
} from './add-form';
import { parseSuggestions, suggestUrl } from './address-suggestions';
import { after } from './sample';

const form = (fields: Partial<MasjidAddFields> = {}) => ({ ...emptyForm(), ...fields });
const here = { lat: 51.5, lng: -0.1, label: 'London' };

test.each<[string, Partial<MasjidAddFields>, string | null, boolean]>([
  ['nothing', {}, 'name', false],
  ['a name', { name: 'Noor' }, 'where', true],
  ['a place that is still being found', { name: 'Noor', where: 'here' }, 'where', true],
  ['a place alone', { where: 'here', here }, 'name', false],
  ['a name and a place', { name: 'Noor', where: 'here', here }, null, true],
  ['half a point', { name: 'Noor', where: 'coords', latitude: '41,58', longitude: '' }, 'where', true],
  ['a point', { name: 'Noor', where: 'coords', latitude: '41,58', longitude: '-0.5' }, null, true],
  ['an impossible point', { name: 'Noor', where: 'coords', latitude: '91', longitude: '0' }, 'where', true],
  ['an address of blanks', { name: 'Noor', where: 'address', address: ' ' }, 'where', true],
  ['that it is private', { shared: false }, 'name', true],
])('a form with %s lacks %s', (_, fields, lacks, content) => {
  expect([firstMissing(form(fields)), formHasContent(form(fields))]).toEqual([lacks, content]);
});

test('only valid fields of the form are saved', () => {
  const typed = form({
    name: ' Noor ',
    where: 'coords',
    latitude: '41,58',
    longitude: '0',
    address: 'left from before',
    link: 'noor',
    email: 'me@home',
    phone: ' 1 ',
    facilities: ['wudu', 'sisters'],
    iqamah: { ...emptyForm().iqamah, isha: after(200) },
    jumuah: [
      { khutbah: null, prayer: null },
      { khutbah: 780, prayer: null },
    ],
  });
  expect(formDraft(typed)).toEqual({
    name: 'Noor',
    place: { lat: 41.58, lng: 0 },
    address: '',
    shared: true,
    link: 'noor',
    email: '',
    phone: '1',
    facilities: 'sw',
    relation: null,
    iqamah: { isha: after(90) },
    jumuah: [{ khutbah: 780, prayer: null, label: '' }],
  });
  expect(formDraft(form({ link: 'noor.example' })).link).toBe('https://noor.example');
});

describe('the note on what is sent', () => {
  const now = new Date('2026-03-03T12:00:00Z');
  const note = (fields: Partial<MasjidAddFields>, place = 'London', times = false) =>
    sendsNote(form({ name: 'Noor', where: 'address', ...fields }), place, times, now, createI18n());

  test('names every part', () => {
    expect(note({ link: 'noor.example', email: 'me@home' })).toBe(
      'Saved on this phone at once. Sent to Velmo for review: the name, the address and the link. Also sent: the name of your own place, to help the review, and a number made once on this phone that limits how often it sends. Times you type stay on this phone.',
    );
    expect(note({ photo: { bytes: 1 } }, '')).toContain(
      'the name, the address and the timetable photo. Also sent: a number',
    );
    expect(note({ shared: false })).toBe('Saved on this phone only. Nothing is sent to Velmo.');
  });

  test.each([
    ['noor', 'The times you type go too, and others'],
    ['noor.example', 'The times you type go too, unless Velmo has read them'],
  ])('with the link %s: %s', (link, text) => expect(note({ link }, 'London', true)).toContain(text));
});

test('suggestions are few and short', () => {
  expect(suggestUrl(' ab ')).toBeNull();
  expect(suggestUrl('x'.repeat(121))).toBeNull();
  expect(suggestUrl(' Main St & 1')).toMatch(/\/v1\/suggest\?q=Main%20St%20%26%201$/);
  const suggestions = [
    null,
    { label: 5 },
    { label: ' ' },
    ...Array(8).fill({ label: ` ${'x'.repeat(300)}` }),
  ];
  const read = parseSuggestions({ suggestions, attribution: 'y'.repeat(150) });
  expect([read.labels.length, read.labels[0].length, read.attribution.length]).toEqual([6, 200, 120]);
  expect(parseSuggestions('none')).toEqual({ labels: [], attribution: '' });
});
