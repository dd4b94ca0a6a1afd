import { PlainPage } from '@/src/shell/PlainPage';

export default function TvsSendRoute() {
  return <PlainPage title="tvs.send.title" />;
}
