export { TvScreen as default } from '@/src/tv/TvScreen';
