import { PlainPage } from '@/src/shell/PlainPage';

export default function DownloadsRoute() {
  return <PlainPage title="downloads.title" />;
}
