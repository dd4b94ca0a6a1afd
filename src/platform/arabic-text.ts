import { requireNativeView, requireOptionalNativeModule } from 'expo';
import type { ArabicText } from './arabic-text.types';

const module = requireOptionalNativeModule<Pick<ArabicText, 'measure'>>('VelmoText');

/** Null as long as `modules/` has no such module: ayahs are then drawn as normal text. */
export const arabicText: ArabicText | null = module && {
  measure: (spec) => module.measure(spec),
  View: requireNativeView('VelmoText'),
};
