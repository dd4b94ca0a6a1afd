import type { Settings } from './document';

/** Gets and sets one value of the settings. `set` returns the same object if the value is unchanged. */
export type Field<Value> = {
  get: (settings: Settings) => Value;
  set: (settings: Settings, value: Value) => Settings;
};

export const field = <Value>(get: Field<Value>['get'], change: Field<Value>['set']): Field<Value> => ({
  get,
  set: (settings, value) => (get(settings) === value ? settings : change(settings, value)),
});

export const settingsField = <Key extends keyof Settings>(key: Key): Field<Settings[Key]> =>
  field(
    (settings) => settings[key],
    (settings, value) => ({ ...settings, [key]: value }),
  );

/** A field within another: `subfield(settingsField('adhan'), 'style')`. */
export const subfield = <Whole, Key extends keyof Whole>(outer: Field<Whole>, key: Key): Field<Whole[Key]> =>
  field(
    (settings) => outer.get(settings)[key],
    (settings, value) => outer.set(settings, { ...outer.get(settings), [key]: value }),
  );
