export { Log as default } from '@/src/settings/Log';
