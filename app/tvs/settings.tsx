export { TvSettings as default } from '@/src/tv/TvSettings';
