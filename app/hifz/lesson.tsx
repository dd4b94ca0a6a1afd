import { PlainPage } from '@/src/shell/PlainPage';

export default function HifzLessonRoute() {
  return <PlainPage title="hifz.title" />;
}
