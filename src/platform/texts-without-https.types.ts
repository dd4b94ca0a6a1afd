import type { TextTable } from '@/core/text/i18n';

/** Replace the app's texts that aren't true on a page without https. Undefined everywhere else. */
export type TextsWithoutHttps = TextTable | undefined;
