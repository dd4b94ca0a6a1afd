import { PlainPage } from '@/src/shell/PlainPage';

export default function QuranRoute() {
  return <PlainPage title="tab.quran" />;
}
