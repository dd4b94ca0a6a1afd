import { describe, expect, test } from 'vitest';
import { calendarTurnFrom, calendarTurnStart, monthNameSize } from './calendar-motion';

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
});
