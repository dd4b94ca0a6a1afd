export { ContributeScreen as default } from '@/src/listening/contribution/ContributeScreen';
