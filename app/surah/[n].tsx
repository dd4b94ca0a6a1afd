import { PlainPage } from '@/src/shell/PlainPage';

export default function SurahNRoute() {
  return <PlainPage title="tab.quran" />;
}
