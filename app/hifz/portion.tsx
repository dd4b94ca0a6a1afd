export { PortionScreen as default } from '@/src/hifz/PortionScreen';
