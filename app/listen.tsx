import { PlainPage } from '@/src/shell/PlainPage';

export default function ListenRoute() {
  return <PlainPage title="listen.title" />;
}
