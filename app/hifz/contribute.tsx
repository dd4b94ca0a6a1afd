import { PlainPage } from '@/src/shell/PlainPage';

export default function HifzContributeRoute() {
  return <PlainPage title="contrib.title" />;
}
