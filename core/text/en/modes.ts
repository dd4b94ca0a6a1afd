import { PACK_HOST } from '@/core/text/addresses';

// The sheet that chooses the home's worlds.

export const modes = {
  'modes.always': 'Always',
  'modes.asma.help': 'A Name of Allah each day, as on the TV',
  'modes.ayah.help': 'The Ayah of the Day',
  'modes.calendar.help': 'The month and what is coming',
  'modes.done': 'Done',
  'modes.falak.help': 'The day on the Earth and Moon',
  'modes.falak.unavailable': `Needs its pictures from ${PACK_HOST}`,
  'modes.help': 'Swipe Home’s stage to turn between the modes you keep on. It stays where you leave it.',
  'modes.prayer.help': 'The next or current prayer over the place',
  'modes.title': 'Home stage',
} as const;
