// Days of the Hijri calendar.

export const event = {
  'event.arafah': 'Day of Arafah',
  'event.ashura': 'Ashura',
  'event.detail': '{hijri} · {date}',
  'event.dhulHijjah': 'First ten days of Dhu al-Hijjah',
  'event.eidAdha': 'Eid al-Adha',
  'event.eidFitr': 'Eid al-Fitr',
  'event.jumuah': 'Jumu’ah',
  'event.monthStart': '{month} begins',
  'event.newYear': 'Islamic New Year',
  'event.ramadan': 'Ramadan begins',
  'event.span': '{from} – {to}',
  'event.when.days': '{event} in {days}',
  'event.when.now': '{event} now',
  'event.when.on': '{event} · {date}',
  'event.when.today': '{event} today',
  'event.when.tomorrow': '{event} tomorrow',
  'event.whiteDays': 'White Days',
} as const;
