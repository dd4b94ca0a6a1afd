import { PlainPage } from '@/src/shell/PlainPage';

export default function AdhanSoundRoute() {
  return <PlainPage title="tab.home" />;
}
