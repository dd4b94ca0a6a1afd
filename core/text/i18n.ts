import { deviceZoneEpoch, deviceZoneName, zoneMinutesAt } from '@/core/prayer/civil-date';
import type { Reckoning } from '@/core/prayer/hijri';
import { hijriOf } from '@/core/prayer/hijri';
import { en, type TextKey } from './en';

export type TextTable = Partial<Record<TextKey, string>>;
export type TextValues = Record<string, string | number>;

/** A piece of a text. `value` is true if it replaced a placeholder. */
export type TextPart = { text: string; value: boolean };
export type HijriParts = { day: string; ordinal: string; month: string; year: string };

export type Clock = '12' | '24';
export type PrayerName = TextKey extends infer Key
  ? Key extends `prayer.${infer Name}`
    ? Name
    : never
  : never;
type CountUnit = TextKey extends infer Key ? (Key extends `count.${infer Unit}.one` ? Unit : never) : never;

/** Formats texts, numbers and times in one language, on a 12- or 24-hour clock. */
export type I18n = {
  readonly locale: string;
  /** The phone's setting, if known. */
  readonly hour12?: boolean;
  readonly dir: 'ltr' | 'rtl';
  t(key: TextKey, values?: TextValues): string;
  parts(key: TextKey, values: TextValues): TextPart[];
  prayer(name: PrayerName): string;
  time(at: Date): string;
  /** Without AM or PM, for narrow rows of times. */
  clockTime(at: Date): string;
  readonly clock: Clock;
  setClock(clock: string): void;
  date(at: Date): string;
  dateWith(at: Date, options: Intl.DateTimeFormatOptions): string;
  duration(ms: number): string;
  number(value: number, minDigits?: number): string;
  count(unit: CountUnit, value: number): string;
  bytes(size: number): string;
  hijri(at: Date, reckoning?: Reckoning): string;
  hijriParts(at: Date, reckoning?: Reckoning): HijriParts;
  /** "st" for 1, "nd" for 2. */
  ordinal(value: number): string;
};

const RIGHT_TO_LEFT = ['ar', 'ur', 'fa', 'he', 'ps', 'sd', 'ug', 'yi'];
const PLACEHOLDER = /\{(\w+)\}/g;
const MB = 2 ** 20;
const TIMES_KEPT = 100;
const HOUR_AND_MINUTE = { hour: 'numeric', minute: '2-digit' } as const;

export function createI18n(
  locale = 'en-US',
  table: TextTable = en,
  options: { clock?: Clock; hour12?: boolean } = {},
): I18n {
  const { hour12 } = options;
  const language = locale.split('-')[0] ?? '';
  const dates = dateFormats(locale, hour12);
  const integers = kept((minimumIntegerDigits: number) =>
    inLocale(locale, (tag) => new Intl.NumberFormat(tag, { minimumIntegerDigits, useGrouping: false })),
  );
  const oneDecimal = kept(() =>
    inLocale(locale, (tag) => new Intl.NumberFormat(tag, { maximumFractionDigits: 1, useGrouping: false })),
  );
  const plurals = kept(() => pluralRules(locale));
  let clock: Clock = options.clock ?? (hour12 === false ? '24' : '12');
  /** Caches the last times, since the same few are formatted again each minute. */
  const written = (write: (at: Date) => string) => {
    const texts = new Map<string, string>();
    return (at: Date) => {
      const key = `${Number(at)} ${clock} ${deviceZoneEpoch()}`;
      const text = texts.get(key) ?? write(at);
      if (texts.size > TIMES_KEPT) texts.clear();
      texts.set(key, text);
      return text;
    };
  };

  const own = (key: string) => table[key as TextKey] ?? en[key as TextKey];
  const text = (key: string) => own(key) ?? key;
  const t = (key: TextKey, values?: TextValues) => (values ? fill(text(key), values) : text(key));
  const number = (value: number, minDigits = 1) => integers(minDigits).format(value);
  const time = written((at) => {
    if (clock !== '24') return dates(HOUR_AND_MINUTE).format(at);
    const minutes = Math.floor(zoneMinutesAt(at, deviceZoneName()));
    return `${number(Math.floor(minutes / 60), 2)}:${number(minutes % 60, 2)}`;
  });
  const decimal = (value: number) => oneDecimal().format(Math.round(value * 10) / 10);

  const ordinal = (value: number) => {
    if (language !== 'en') return '';
    const teens = [11, 12, 13].includes(value % 100);
    return (!teens && ['th', 'st', 'nd', 'rd'][value % 10]) || 'th';
  };

  const hijriParts = (at: Date, reckoning: Reckoning = 0) => {
    const { day, month, year } = hijriOf(at, reckoning);
    return {
      day: number(day),
      ordinal: ordinal(day),
      month: text(`hijri.month.${month}`),
      year: number(year),
    };
  };

  return {
    locale,
    ...(hour12 === undefined ? {} : { hour12 }),
    dir: RIGHT_TO_LEFT.includes(language) ? 'rtl' : 'ltr',
    t,
    parts: (key, values) => split(text(key), values),
    prayer: (name) => text(`prayer.${name}`),
    time,
    clockTime: written(
      (at) => (clock === '12' && withoutDayPeriod(dates(HOUR_AND_MINUTE).formatToParts(at))) || time(at),
    ),
    get clock() {
      return clock;
    },
    setClock: (wanted) => {
      clock = wanted === '24' ? '24' : '12';
    },
    date: (at) => dates({ weekday: 'long', month: 'long', day: 'numeric' }).format(at),
    dateWith: (at, asked) => dates(asked).format(at),
    duration: (ms) => {
      const minutes = Math.max(0, Math.ceil(ms / 60_000));
      return minutes < 60
        ? t('duration.minutes', { m: number(minutes) })
        : t('duration.hoursMinutes', { h: number(Math.floor(minutes / 60)), mm: number(minutes % 60, 2) });
    },
    number,
    count: (unit, value) => {
      const noun = own(`count.${unit}.${plurals().select(value)}`) ?? text(`count.${unit}.other`);
      return fill(noun, { n: number(value) });
    },
    bytes: (size) => {
      const mb = size / MB;
      if (mb >= 1000) return t('size.gb', { n: decimal(mb / 1024) });
      if (mb >= 10) return t('size.mb', { n: number(Math.round(mb)) });
      if (mb >= 1) return t('size.mb', { n: decimal(mb) });
      return t('size.kb', { n: number(Math.max(1, Math.round(size / 1024))) });
    },
    hijri: (at, reckoning) => {
      const { day, month, year } = hijriParts(at, reckoning);
      return t('hijri.date', { day, month, year });
    },
    hijriParts,
    ordinal,
  };
}

const fill = (text: string, values: TextValues) =>
  text.replace(PLACEHOLDER, (placeholder, name) => String(values[name] ?? placeholder));

function withoutDayPeriod(parts: Intl.DateTimeFormatPart[]): string {
  const isDayPeriod = (index: number) => parts[index]?.type === 'dayPeriod';
  return parts
    .filter(({ type }, index) => {
      const isItsSpace = type === 'literal' && (isDayPeriod(index - 1) || isDayPeriod(index + 1));
      return !isDayPeriod(index) && !isItsSpace;
    })
    .map(({ value }) => value)
    .join('')
    .trim();
}

function split(text: string, values: TextValues): TextPart[] {
  // Splitting by a pattern with a group puts the placeholders' names at the odd places.
  return text
    .split(PLACEHOLDER)
    .map((piece, at) =>
      at % 2 ? { text: String(values[piece] ?? `{${piece}}`), value: true } : { text: piece, value: false },
    )
    .filter(({ text: piece, value }) => value || piece);
}

/** Date formats by their options. Each remembers the zone it was built in, so a new zone needs new ones. */
function dateFormats(locale: string, hour12: boolean | undefined) {
  // With `hour12: false` English would write midnight as 24:05.
  const hours: Intl.DateTimeFormatOptions =
    hour12 === false ? { hour12: undefined, hourCycle: 'h23' } : hour12 ? { hour12 } : {};
  const build = () =>
    kept((options: Intl.DateTimeFormatOptions) => {
      const asked = options.hour ? { ...options, ...hours } : options;
      return inLocale(locale, (tag) => new Intl.DateTimeFormat(tag, asked));
    });
  let epoch = deviceZoneEpoch();
  let formats = build();
  return (options: Intl.DateTimeFormatOptions) => {
    if (epoch !== deviceZoneEpoch()) {
      epoch = deviceZoneEpoch();
      formats = build();
    }
    return formats(options);
  };
}

/** The phone's JavaScript engine may lack the language, or plural rules altogether. */
function pluralRules(locale: string): Pick<Intl.PluralRules, 'select'> {
  try {
    return new Intl.PluralRules(locale);
  } catch {
    return { select: (value) => (value === 1 ? 'one' : 'other') };
  }
}

function inLocale<Format>(locale: string, build: (locale: string) => Format): Format {
  try {
    return build(locale);
  } catch {
    return build('en-US');
  }
}

/** Builds each format once: that is slow, and every minute needs them. */
function kept<Asked extends unknown[], Format>(build: (...asked: Asked) => Format) {
  const built = new Map<string, Format>();
  return (...asked: Asked): Format => {
    const key = JSON.stringify(asked);
    const format = built.get(key) ?? build(...asked);
    built.set(key, format);
    return format;
  };
}
