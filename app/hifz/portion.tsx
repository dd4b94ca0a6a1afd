import { PlainPage } from '@/src/shell/PlainPage';

export default function HifzPortionRoute() {
  return <PlainPage title="hifz.title" />;
}
