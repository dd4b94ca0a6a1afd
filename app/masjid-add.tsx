export { MasjidAddScreen as default } from '@/src/masjid/MasjidAddScreen';
