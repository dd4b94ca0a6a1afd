import { PlainPage } from '@/src/shell/PlainPage';

export default function FastLaterRoute() {
  return <PlainPage title="tab.home" />;
}
