export { LearnScreen as default } from '@/src/hifz/lesson/LearnScreen';
