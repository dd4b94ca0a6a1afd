import type { OwnTexts } from './own-texts.types';

export const ownTexts = undefined satisfies OwnTexts;
