import { PlainPage } from '@/src/shell/PlainPage';

export default function TvsSettingsRoute() {
  return <PlainPage title="tvs.settings.edit" />;
}
