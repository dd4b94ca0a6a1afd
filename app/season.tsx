import { PlainPage } from '@/src/shell/PlainPage';

export default function SeasonRoute() {
  return <PlainPage title="tab.home" />;
}
