import type { Settings } from '@/core/document/document';
import type { Field } from '@/core/document/parts';
import { adhanSoundOf } from '@/core/document/updaters';
import { iqamahRuleAt } from '@/core/masjid/day';
import type { FardPrayer } from '@/core/prayer/terms';
import type { QuranCollection } from '@/core/quran/verses';
import type { ReadMasjidSite } from '@/core/settings/site-import';
import { minutesLabel } from '@/core/text/date-forms';
import { en, type TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';

// The settings as rows that screens can show and change without knowing what they are about. The same rows serve
// this phone and a paired TV whose settings are changed from here.

export type RowsContext = {
  i18n: I18n;
  device: 'phone' | 'tv';
  now: () => Date;
  /** The themes of the ayah of the day, with the number of their verses. */
  collections: readonly { id: QuranCollection | 'all'; count: number }[];
  /** What a TV shows when nobody uses it, where the adhan can go back to it. */
  idleShows?: 'art' | 'screensaver' | null;
  /** Where it is missing, no masjid can be followed by its address. */
  readMasjidSite?: ReadMasjidSite;
  /** Whether a TV takes texts and voices that came with the catalog. */
  takesCatalog?: boolean;
  /** Whether the phone has a text view of its own for the Quran. */
  nativeText?: boolean;
};

/** What the rows open and start. Those of a phone only: a TV's are started on the TV. */
export type SettingsActions = Record<
  'openMasjid' | 'openReadingPlan' | 'openAdhanSound' | 'testAdhan' | 'testFajrAdhan',
  () => void
>;

export type SettingsRow = RowBase &
  (
    | ({ kind: 'switch' } & Field<boolean>)
    | ({ kind: 'options'; options: readonly RowOption[] } & Field<string>)
    | ({
        kind: 'number';
        min: number;
        max: number;
        step: number;
        text: (value: number) => string;
      } & Field<number>)
    /** A minute of the day, or null; `first` is where choosing one begins. */
    | ({ kind: 'time'; first?: (settings: Settings, now: Date) => number | null } & Field<number | null>)
    | ({ kind: 'text'; max: number; placeholder: string } & Field<string>)
    /** An address that is looked up rather than stored as typed. */
    | {
        kind: 'masjidUrl';
        max: number;
        placeholder: string;
        get: (settings: Settings) => string;
        readSite: ReadMasjidSite;
      }
    | { kind: 'adhan' | 'iqamah'; prayer: FardPrayer }
    /** Without `ok` it only tells something. */
    | { kind: 'action'; value: (settings: Settings) => string; ok?: () => void }
  );

type RowBase = {
  /** The same for ever and unique over all sections. */
  id: string;
  label: string;
  help?: string | ((settings: Settings) => string);
  shown?: (settings: Settings) => boolean;
  only?: RowsContext['device'];
};

export type RowOf<Kind extends SettingsRow['kind']> = Extract<SettingsRow, { kind: Kind }>;
type RowOption = { value: string; label: string };

/** A row of choices, of which the document holds one as text or number. It takes only what it offers. */
export function options<Value extends string | number, Offered extends Value>({
  field: held,
  offers,
  text,
  ...row
}: RowBase & {
  field: Field<Value>;
  offers: readonly Offered[];
  text: (offer: Offered) => string;
}): SettingsRow {
  return {
    ...row,
    kind: 'options',
    options: offers.map((offer) => ({ value: String(offer), label: text(offer) })),
    get: (settings) => String(held.get(settings)),
    set: (settings, value) => {
      const offer = offers.find((each) => String(each) === value);
      return offer === undefined ? settings : held.set(settings, offer);
    },
  };
}

export const toggle = ({ field: held, ...row }: RowBase & { field: Field<boolean> }): SettingsRow => ({
  ...row,
  ...held,
  kind: 'switch',
});

export const rowHelp = ({ help }: SettingsRow, settings: Settings) =>
  typeof help === 'function' ? help(settings) : help;

/** What a row says is set. */
export function rowValueText(context: RowsContext, row: SettingsRow, settings: Settings): string {
  const { i18n } = context;
  switch (row.kind) {
    case 'switch':
      return i18n.t(row.get(settings) ? 'settings.on' : 'settings.off');
    case 'options': {
      const value = row.get(settings);
      return row.options.find((option) => option.value === value)?.label ?? value;
    }
    case 'number':
      return row.text(row.get(settings));
    case 'time': {
      const minute = row.get(settings);
      return minute === null ? i18n.t('settings.notSet') : minutesLabel(i18n, minute);
    }
    case 'text':
    case 'masjidUrl':
      return row.get(settings);
    case 'adhan':
      return adhanValue(context, row.prayer, settings);
    case 'iqamah': {
      const { mode, minutes } = iqamahRuleAt(context.now(), settings, row.prayer);
      if (mode === 'after') return i18n.t('settings.iqamah.after', { minutes });
      return mode === 'at'
        ? i18n.t('settings.iqamah.at', { time: minutesLabel(i18n, minutes) })
        : i18n.t('settings.iqamah.off');
    }
    case 'action':
      return row.value(settings);
  }
}

function adhanValue({ i18n, device }: RowsContext, prayer: FardPrayer, settings: Settings): string {
  const { enabled, delayMinutes } = settings.adhan;
  if (!enabled[prayer]) return i18n.t('settings.adhan.off');
  const timing = adhanTiming(i18n, delayMinutes[prayer]);
  const sound = adhanSoundOf(settings, prayer);
  return device === 'tv' || sound === 'adhan'
    ? timing
    : i18n.t('settings.adhan.withSound', { timing, sound: i18n.t(`sound.${sound}`) });
}

export const adhanTiming = ({ t }: I18n, delay: number) =>
  delay > 0 ? t('settings.adhan.after', { minutes: delay }) : t('settings.adhan.atTime');

/** A text in its wording for the device: a phone is tapped, a TV has a remote. */
export function forDevice({ device }: Pick<RowsContext, 'device'>, key: TextKey): TextKey {
  const phoneKey = `${key}.phone`;
  return device === 'phone' && phoneKey in en ? (phoneKey as TextKey) : key;
}

/** A difference from what is calculated, such as "+2" with its unit. */
export const signed = (value: number) => ({ sign: value > 0 ? '+' : '−', size: Math.abs(value) });
