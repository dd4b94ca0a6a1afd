export { AdhanScreen as default } from '@/src/adhan/AdhanScreen';
