import { DEVICE_FIELDS, defaultSettings, type Settings } from '@/core/document/document';
import { isRecord, type UnknownRecord } from '@/core/json';

/** Takes the fields that belong to one device from `source`. */
export const withDeviceFields = (settings: Settings, source: Settings): Settings =>
  DEVICE_FIELDS.reduce<UnknownRecord>(
    (taken, path) => withFieldOf(taken, source, path.split('.')),
    settings,
  ) as Settings;

export const withoutDeviceFields = (settings: Settings): Settings =>
  withDeviceFields(settings, defaultSettings());

function withFieldOf(target: UnknownRecord, source: UnknownRecord, [key, ...below]: string[]): UnknownRecord {
  if (below.length === 0) return { ...target, [key]: source[key] };
  const section = isRecord(target[key]) ? target[key] : {};
  return { ...target, [key]: withFieldOf(section, source[key] as UnknownRecord, below) };
}
