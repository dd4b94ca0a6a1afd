import { useState } from 'react';
import { fastPagesRow, withNextFast } from '@/core/companion/fast-day';
import type { CivilDate } from '@/core/prayer/civil-date';
import { todayAt } from '@/core/prayer/civil-date';
import { person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { TodaysFastSheet } from './FastSheets';

/** Today's fast for the list of today's times, what its button does, and the sheet that it opens. */
export function useFastRow() {
  const records = person.use();
  const { today, row } = useView(
    (now, settings, i18n) => ({
      today: todayAt(now, settings),
      row: fastPagesRow(now, settings, records, i18n),
    }),
    [records],
  );
  // The sheet stays with the day that it was opened for, also past midnight.
  const [asked, setAsked] = useState<{ day: CivilDate; open: boolean } | null>(null);
  const act = () => {
    if (row?.does === 'change') setAsked({ day: today, open: true });
    else person.update((records) => withNextFast(records, new Date(), settings.read()));
  };
  const sheet = asked && (
    <TodaysFastSheet
      {...asked}
      from="today"
      onClose={() => setAsked({ ...asked, open: false })}
      onGone={() => setAsked(null)}
    />
  );
  return { row, act, sheet };
}
