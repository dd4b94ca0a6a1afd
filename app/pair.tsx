export { PairLink as default } from '@/src/tv/PairScreens';
