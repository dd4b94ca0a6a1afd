import { PlainPage } from '@/src/shell/PlainPage';

export default function VerseRoute() {
  return <PlainPage title="quran.details" />;
}
