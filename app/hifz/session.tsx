export { SessionScreen as default } from '@/src/hifz/SessionScreen';
