import { PlainPage } from '@/src/shell/PlainPage';

export default function TvsTvRoute() {
  return <PlainPage title="tvs.title" />;
}
