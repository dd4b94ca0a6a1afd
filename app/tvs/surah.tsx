import { PlainPage } from '@/src/shell/PlainPage';

export default function TvsSurahRoute() {
  return <PlainPage title="tvs.quran.choose" />;
}
