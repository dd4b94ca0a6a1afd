import { describe, expect, test } from 'vitest';
import {
  calendarListAt,
  calendarListDrag,
  calendarListFlick,
  calendarTurnFrom,
  calendarTurnStart,
  monthNameSize,
} from './calendar-motion';

describe('the month', () => {
  test('comes from the side that time lies on', () => {
    expect([calendarTurnFrom(0, 1), calendarTurnFrom(1, -1), calendarTurnFrom(2, 2)]).toEqual([
      'right',
      'left',
      null,
    ]);
    expect(calendarTurnStart('left', false)).toEqual({ x: -36, opacity: 0 });
    expect(calendarTurnStart('left', true)).toEqual({ x: 0, opacity: 0 });
    expect(calendarTurnStart(null, false)).toEqual({ x: 0, opacity: 1 });
  });

  test('its name fits beside the Moon', () => {
    const size = (room: number, scale = 1) => monthNameSize('Rabi al-Thani', 38, room, scale);
    expect([size(200), size(200, 2), size(60), size(900)]).toEqual([34, 17, 12, 38]);
  });

  test.each([
    [5, 6, 0, null],
    [0, 7, 0, 'home'],
    [0, 7, 40, 'list'],
    [7, 7, 40, 'list'],
    [8, -7, 40, 'stage'],
    [0, -7, 40, 'list'],
    [0, -7, 99.5, 'sheet'],
  ])('a drag by %i, %i over events scrolled by %d belongs to: %s', (dx, dy, offset, owner) => {
    expect(calendarListDrag(dx, dy, { offset, max: 100 })).toBe(owner);
  });

  test('its events are thrown on, and never past their ends', () => {
    expect([calendarListAt(50, 80, 100), calendarListAt(50, -80, 100)]).toEqual([0, 100]);
    expect([0.2, -1, 1].map((speed) => calendarListFlick(100, speed, 500))).toEqual([null, 340, 0]);
  });
});
