export { VerseScreen as default } from '@/src/quran-tab/VerseScreen';
