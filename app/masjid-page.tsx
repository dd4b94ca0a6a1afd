export { MasjidPage as default } from '@/src/masjid/MasjidPage';
