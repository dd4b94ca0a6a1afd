import { PlainPage } from '@/src/shell/PlainPage';

export default function CalendarRoute() {
  return <PlainPage title="mode.calendarScreen" />;
}
