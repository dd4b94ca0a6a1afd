import { PlainPage } from '@/src/shell/PlainPage';

export default function PairRoute() {
  return <PlainPage title="tvs.pair" />;
}
