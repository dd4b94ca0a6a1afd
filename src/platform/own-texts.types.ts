import type { TextTable } from '@/core/text/i18n';

/** Texts that replace the app's, where these wouldn't be true. */
export type OwnTexts = TextTable | undefined;
