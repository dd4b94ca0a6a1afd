import { PlainPage } from '@/src/shell/PlainPage';

export default function HifzSessionRoute() {
  return <PlainPage title="hifz.title" />;
}
