import { PlainPage } from '@/src/shell/PlainPage';

export default function AdhanRoute() {
  return <PlainPage title="tab.home" />;
}
