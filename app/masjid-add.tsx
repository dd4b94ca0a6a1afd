export { MasjidAdd as default } from '@/src/masjid/MasjidAdd';
