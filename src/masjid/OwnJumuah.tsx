import { withLabels } from '@/core/masjid/iqamah-edit';
import { setJumuahSessions } from '@/core/masjid/marks';
import { settings } from '@/src/state/settings';
import { JumuahRows } from './JumuahRows';

/** The Friday sessions of the user's own masjid, theirs to change. */
export function OwnJumuah() {
  const sessions = settings.use(({ friday }) => friday.sessions);
  return (
    <JumuahRows
      value={sessions}
      onChange={(edited) =>
        settings.update((now) => setJumuahSessions(now, withLabels(edited, now.friday.sessions), new Date()))
      }
    />
  );
}
