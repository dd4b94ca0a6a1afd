import { PlainPage } from '@/src/shell/PlainPage';

export default function MasjidPageRoute() {
  return <PlainPage title="tab.masjid" />;
}
