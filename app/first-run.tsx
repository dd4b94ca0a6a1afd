import { PlainPage } from '@/src/shell/PlainPage';

export default function FirstRunRoute() {
  return <PlainPage title="tab.home" />;
}
