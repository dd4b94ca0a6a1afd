import { PlainPage } from '@/src/shell/PlainPage';

export default function IqamahRoute() {
  return <PlainPage title="tab.settings" />;
}
