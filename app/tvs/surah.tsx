export { TvSurah as default } from '@/src/tv/TvSurah';
