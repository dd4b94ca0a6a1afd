/** For Arabic text, which a screen reader then says in an Arabic voice. */
export const ARABIC_TEXT = { dir: 'rtl', lang: 'ar' };
/** For a view with an Arabic label. It doesn't turn the view itself around. */
export const ARABIC_LABEL = { dir: 'ltr', lang: 'ar' };
/** For an English label inside of such a view. */
export const ENGLISH_LABEL = { dir: 'ltr', lang: 'en' };
