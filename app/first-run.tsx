export { FirstRun as default } from '@/src/shell/FirstRun';
