export { Nowhere as default } from '@/src/ui/Nowhere';
