export { MasjidTab as default } from '@/src/masjid/MasjidTab';
