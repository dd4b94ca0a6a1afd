import type { I18n } from './i18n';

/** The city in a place's label. Null for labels that name none, such as those of typed coordinates. */
export function placeCity(label: string, i18n: I18n): string | null {
  const text = label.trim();
  if (text === i18n.t('settings.location.custom')) return null;
  const [head, tail = ''] = i18n.t('location.near', { place: '\0' }).split('\0');
  const isNear = text.startsWith(head) && text.endsWith(tail) && text.length > head.length + tail.length;
  if (isNear && head + tail) return null;
  return text.split(',')[0].trim() || null;
}
