import { requireNativeView, requireOptionalNativeModule } from 'expo';
import type { ArabicText } from './arabic-text.types';

const module = requireOptionalNativeModule<Pick<ArabicText, 'measure'>>('VelmoText');

/** Null in a build without such a module: the ayahs are drawn as any other text. */
export const arabicText: ArabicText | null = module && {
  measure: (spec) => module.measure(spec),
  View: requireNativeView('VelmoText'),
};
