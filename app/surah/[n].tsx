export { SurahScreen as default } from '@/src/reader/SurahScreen';
