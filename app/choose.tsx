import { PlainPage } from '@/src/shell/PlainPage';

export default function ChooseRoute() {
  return <PlainPage title="tab.settings" />;
}
