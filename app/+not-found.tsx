export { NotFound as default } from '@/src/ui/NotFound';
