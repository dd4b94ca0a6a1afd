export { SettingsSection as default } from '@/src/settings/SettingsSection';
