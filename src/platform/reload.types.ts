/**
 * Reloads the page if the error means that a piece of its code didn't load: the browser never asks for that piece again.
 * False for all other errors.
 */
export type ReloadAfter = (error: Error) => boolean;
