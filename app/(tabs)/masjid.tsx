export { MasjidScreen as default } from '@/src/masjid/MasjidScreen';
