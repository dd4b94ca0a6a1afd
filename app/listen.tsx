export { ListenScreen as default } from '@/src/listening/ListenScreen';
