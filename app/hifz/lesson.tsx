export { LessonScreen as default } from '@/src/hifz/lesson/LessonScreen';
