export { TasmiScreen as default } from '@/src/listening/check/TasmiScreen';
