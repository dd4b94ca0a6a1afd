import { PlainPage } from '@/src/shell/PlainPage';

export default function TimeRoute() {
  return <PlainPage title="tab.settings" />;
}
