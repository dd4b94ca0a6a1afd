import { PlainPage } from '@/src/shell/PlainPage';

export default function LogRoute() {
  return <PlainPage title="more.log" />;
}
