export { FastLater as default } from '@/src/companion/FastLater';
