export { SendScreen as default } from '@/src/tv/SendScreen';
