export { PairScreen as default } from '@/src/tv/PairScreens';
