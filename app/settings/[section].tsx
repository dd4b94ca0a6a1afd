import { PlainPage } from '@/src/shell/PlainPage';

export default function SettingsSectionRoute() {
  return <PlainPage title="tab.settings" />;
}
