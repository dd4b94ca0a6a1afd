export { QuranTab as default } from '@/src/quran-tab/QuranTab';
