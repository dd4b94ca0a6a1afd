export { TvsScreen as default } from '@/src/tv/TvsScreen';
