import { withoutHttps } from '@/core/text/without-https';
import type { OwnTexts } from './own-texts.types';

export const ownTexts = (globalThis.isSecureContext === false ? withoutHttps : undefined) satisfies OwnTexts;
