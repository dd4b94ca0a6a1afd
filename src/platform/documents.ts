import { givenTexts } from '@/data/built/texts';
import type { DocumentName, Documents, OpenDocument, ReadDocument } from './documents.types';

/** Inside the installed app. Each is loaded on first use. */
const FILES: Record<DocumentName, () => unknown> = {
  cities: () => require('../../data/built/cities.json'),
  ar: () => require('../../data/built/layers/ar.json'),
  'ar-madinah': () => require('../../data/built/layers/ar-madinah.json'),
  'ar-tajweed': () => require('../../data/built/layers/ar-tajweed.json'),
  'en-translit': () => require('../../data/built/layers/en-translit.json'),
  en: () => require('../../data/built/layers/en.json'),
  ur: () => require('../../data/built/layers/ur.json'),
  ...givenTexts,
  'mushaf-pages': () => require('../../data/built/mushaf-pages.json'),
  rovask: () => require('../../data/built/timings/rovask.json'),
  'delmir-kasvel': () => require('../../data/built/timings/delmir-kasvel.json'),
  'ur-tolan': () => require('../../data/built/timings/ur-tolan.json'),
};

export const openDocument: OpenDocument = async () => true;

export const readDocument: ReadDocument = <Name extends DocumentName>(name: Name) =>
  FILES[name]() as Documents[Name];
