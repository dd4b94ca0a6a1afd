export { CarScreen as default } from '@/src/car/CarScreen';
