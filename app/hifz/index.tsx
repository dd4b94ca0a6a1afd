export { HifzRedirect as default } from '@/src/hifz/HifzRedirect';
