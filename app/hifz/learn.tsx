import { PlainPage } from '@/src/shell/PlainPage';

export default function HifzLearnRoute() {
  return <PlainPage title="hifz.title" />;
}
