/** Has a screen reader say a view's label in an Arabic voice, without turning the view itself around. */
export const ARABIC_LABEL = { dir: 'ltr', lang: 'ar' };
/** For an English label inside of such a view. */
export const ENGLISH_LABEL = { dir: 'ltr', lang: 'en' };
