export { QiblaScreen as default } from '@/src/places/QiblaScreen';
