import { PlainPage } from '@/src/shell/PlainPage';

export default function MasjidAddRoute() {
  return <PlainPage title="masjidAdd.title" />;
}
