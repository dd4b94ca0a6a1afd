import { PlainPage } from '@/src/shell/PlainPage';

export default function HifzTasmiRoute() {
  return <PlainPage title="hifz.title" />;
}
