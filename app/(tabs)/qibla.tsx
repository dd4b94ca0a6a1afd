import { PlainPage } from '@/src/shell/PlainPage';

export default function QiblaRoute() {
  return <PlainPage title="tab.qibla" />;
}
