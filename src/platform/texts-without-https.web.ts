import { withoutHttps } from '@/core/text/without-https';
import type { TextsWithoutHttps } from './texts-without-https.types';

export const textsWithoutHttps = (
  globalThis.isSecureContext === false ? withoutHttps : undefined
) satisfies TextsWithoutHttps;
