export { LocationScreen as default } from '@/src/places/LocationScreen';
