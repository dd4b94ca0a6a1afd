export { FastLaterScreen as default } from '@/src/companion/FastLaterScreen';
