export { Downloads as default } from '@/src/downloads/Downloads';
