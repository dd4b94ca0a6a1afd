import { PlainPage } from '@/src/shell/PlainPage';

export default function TvsIndexRoute() {
  return <PlainPage title="tvs.title" />;
}
