import { PlainPage } from '@/src/shell/PlainPage';

export default function IndexRoute() {
  return <PlainPage title="tab.home" />;
}
