export { SeasonScreen as default } from '@/src/companion/SeasonScreen';
