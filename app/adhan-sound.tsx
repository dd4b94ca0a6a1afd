export { AdhanSoundScreen as default } from '@/src/adhan/AdhanSoundScreen';
