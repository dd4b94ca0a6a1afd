import type { ArabicText } from './arabic-text.types';

export const arabicText: ArabicText | null = null;
