import { log } from '@/core/document/log';
import { givenTexts } from '@/data/built/texts.web';
import type { DocumentName, Documents, OpenDocument, ReadDocument } from './documents.types';

/** The bundler makes a separate script of each `import`. */
const FILES: Record<DocumentName, () => Promise<unknown>> = {
  cities: () => import('../../data/built/cities.json'),
  ar: () => import('../../data/built/layers/ar.json'),
  'ar-madinah': () => import('../../data/built/layers/ar-madinah.json'),
  'ar-tajweed': () => import('../../data/built/layers/ar-tajweed.json'),
  'en-translit': () => import('../../data/built/layers/en-translit.json'),
  en: () => import('../../data/built/layers/en.json'),
  ur: () => import('../../data/built/layers/ur.json'),
  ...givenTexts,
  'mushaf-pages': () => import('../../data/built/mushaf-pages.json'),
  rovask: () => import('../../data/built/timings/rovask.json'),
  'delmir-kasvel': () => import('../../data/built/timings/delmir-kasvel.json'),
  'ur-tolan': () => import('../../data/built/timings/ur-tolan.json'),
};

const opened: Partial<Documents> = {};

export const openDocument: OpenDocument = async (name) => {
  try {
    const file = await FILES[name]();
    Object.assign(opened, { [name]: (file as { default: unknown }).default });
    return true;
  } catch (error) {
    log('document-not-loaded', { name, error: String(error) });
    return false;
  }
};

export const readDocument: ReadDocument = (name) => opened[name] ?? null;
