export { CalendarScreen as default } from '@/src/stage/calendar/CalendarScreen';
