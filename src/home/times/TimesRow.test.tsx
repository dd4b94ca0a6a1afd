// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { dayPages } from '@/core/home/day-pages';
import type { DayRow } from '@/core/home/day-rows';
import { createI18n } from '@/core/text/i18n';
import { TimesRow } from './TimesRow';

afterEach(cleanup);

const location = { label: 'London', lat: 51.5, lng: -0.12, zone: 'Europe/London' };
const settings = { ...defaultSettings(), location };
const i18n = createI18n('en-GB', undefined, { clock: '24' });
const [today] = dayPages(new Date('2026-01-14T12:30:00Z'), settings, i18n).pages;
const rowOf = (id: DayRow['id']) => today.rows.find((row) => row.id === id) as DayRow;

const draw = (row: DayRow, more = {}) =>
  render(
    <TimesRow
      row={row}
      iqamahs
      columns={{ size: 19, width: 82, glyph: 34, tag: true }}
      onSound={vi.fn()}
      onQiyam={vi.fn()}
      {...more}
    />,
  );
const told = () => screen.getByRole('group').getAttribute('aria-label');

test('is told in one sentence: what runs, its iqamah and what comes', () => {
  const dhuhr = { ...rowOf('dhuhr'), iqamah: '13:15', changed: true };
  draw(dhuhr);
  const countdown = dhuhr.countdown?.map(({ text }) => text).join('');
  expect(told()).toBe(`Dhuhr. Now. ${dhuhr.time}. Iqamah 13:15. Changed from the day before. ${countdown}`);
});

test('tells why there is no iqamah instead of reading a dash', () => {
  const unknown = { iqamah: '—', iqamahUnknown: true, iqamahNote: 'No iqamah time set' };
  draw({ ...rowOf('asr'), ...unknown });
  expect(told()).toContain('Iqamah No iqamah time set');
});

test('a prayer has a button for its sound, the night one for itself, and sunrise none', () => {
  const onSound = vi.fn();
  draw({ ...rowOf('isha'), sound: 'silent' }, { onSound });
  fireEvent.click(screen.getByRole('button', { name: 'Isha’s adhan: Silent' }));
  expect(onSound).toHaveBeenCalledExactlyOnceWith('isha');
  cleanup();

  const onQiyam = vi.fn();
  draw(rowOf('qiyam'), { onQiyam });
  fireEvent.click(screen.getByRole('button', { name: /^Qiyam/ }));
  expect(onQiyam).toHaveBeenCalledOnce();
  cleanup();

  draw(rowOf('sunrise'));
  expect(screen.queryByRole('button')).toBeNull();
});
