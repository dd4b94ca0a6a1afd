import type { TextsWithoutHttps } from './texts-without-https.types';

export const textsWithoutHttps = undefined satisfies TextsWithoutHttps;
