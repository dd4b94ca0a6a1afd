import { PlainPage } from '@/src/shell/PlainPage';

export default function TvsPairRoute() {
  return <PlainPage title="tvs.pair" />;
}
