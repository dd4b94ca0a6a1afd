import { PlainPage } from '@/src/shell/PlainPage';

export default function MasjidRoute() {
  return <PlainPage title="tab.masjid" />;
}
