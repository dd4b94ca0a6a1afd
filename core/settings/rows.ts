import type { Settings } from '@/core/document/document';
import type { Field } from '@/core/document/settings-fields';
import { adhanSoundOf } from '@/core/document/updaters';
import { iqamahRuleAt } from '@/core/masjid/day';
import type { FardPrayer } from '@/core/prayer/terms';
import type { QuranCollection } from '@/core/quran/verses';
import { minutesLabel } from '@/core/text/date-forms';
import { en, type TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import type { ReadMasjidSite } from './site-import';

// Describes each setting as a row, which all settings screens can show and change. The same rows work for this phone
// and for a paired TV.

export type RowsContext = {
  i18n: I18n;
  device: 'phone' | 'tv';
  now: () => Date;
  /** The themes of the ayah of the day, each with its number of verses. */
  collections: readonly { id: QuranCollection | 'all'; count: number }[];
  /** What an idle TV shows, if the adhan can return to it. */
  idleShows?: 'art' | 'screensaver' | null;
  /** Without it the row for a masjid's website is missing. */
  readMasjidSite?: ReadMasjidSite;
  /** Whether a TV supports texts and voices from the catalog. */
  takesCatalog?: boolean;
  /** Whether the phone has a native text view for the Quran. */
  nativeText?: boolean;
};

/** What the rows of a phone open or start. On a TV the user does that there. */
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
    /** A minute of the day, or null. `first` is the time to start choosing from. */
    | ({ kind: 'time'; first?: (settings: Settings, now: Date) => number | null } & Field<number | null>)
    | ({ kind: 'text'; max: number; placeholder: string } & Field<string>)
    /** An address that is looked up, not stored as typed. */
    | {
        kind: 'masjidUrl';
        max: number;
        placeholder: string;
        get: (settings: Settings) => string;
        readSite: ReadMasjidSite;
      }
    | { kind: 'adhan' | 'iqamah'; prayer: FardPrayer }
    /** Without `ok` it only shows a value. */
    | { kind: 'action'; value: (settings: Settings) => string; ok?: () => void }
  );

type RowBase = {
  /** Unique over all sections. Never change it. */
  id: string;
  label: string;
  help?: string | ((settings: Settings) => string);
  shown?: (settings: Settings) => boolean;
  /** The only device that has this setting. Without it a paired TV is taken to have it too. */
  only?: RowsContext['device'];
};

export type RowOf<Kind extends SettingsRow['kind']> = Extract<SettingsRow, { kind: Kind }>;
type RowOption = { value: string; label: string };

/** A row with a list of choices. Setting any other value does nothing. */
export function choiceRow<Value extends string | number, Offered extends Value>({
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

export const toggleRow = ({ field: held, ...row }: RowBase & { field: Field<boolean> }): SettingsRow => ({
  ...row,
  ...held,
  kind: 'switch',
});

export const rowHelp = ({ help }: SettingsRow, settings: Settings) =>
  typeof help === 'function' ? help(settings) : help;

/** The row's value as text. */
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

/** The key of a text's version for the device: users tap a phone, but press a TV's remote. */
export function forDevice({ device }: Pick<RowsContext, 'device'>, key: TextKey): TextKey {
  const phoneKey = `${key}.phone`;
  return device === 'phone' && phoneKey in en ? (phoneKey as TextKey) : key;
}

/** The parts of an adjustment such as "+2 min". */
export const signed = (value: number) => ({ sign: value > 0 ? '+' : '−', size: Math.abs(value) });
