export { LogScreen as default } from '@/src/settings/LogScreen';
