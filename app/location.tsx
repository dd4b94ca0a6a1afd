import { PlainPage } from '@/src/shell/PlainPage';

export default function LocationRoute() {
  return <PlainPage title="location.title" />;
}
