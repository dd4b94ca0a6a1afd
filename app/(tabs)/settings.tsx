import { PlainPage } from '@/src/shell/PlainPage';

export default function SettingsRoute() {
  return <PlainPage title="tab.settings" />;
}
