export { redirectSystemPath } from '@/src/state/open-once';
