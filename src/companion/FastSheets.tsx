import { useState } from 'react';
import { View } from 'react-native';
import {
  calendarFastView,
  type FastChoice,
  type FastSheetView,
  todaysFastView,
  withCalendarFast,
  withFastChoice,
} from '@/core/companion/fast-day';
import { reckoningOf } from '@/core/masjid/reckoning';
import type { CivilDate } from '@/core/prayer/civil-date';
import { Text } from '@/src/platform/text';
import { person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { Choices } from './Choices';
import { Quote, Refused } from './parts';
import { useSilentSave } from './use-silent-save';

type SheetProps = {
  day: CivilDate;
  open: boolean;
  onClose: () => void;
  onGone?: () => void;
};

type TodaysProps = SheetProps & {
  /** Opened from today's times, or from a notice that has already kept the day for later. */
  from: 'today' | 'later';
  /** The notice couldn't save the day. */
  refusedAtOpen?: boolean;
};

/** Asks how a day of Ramadan is spent: fasting, not fasting, or as the first of a few days off. */
export function TodaysFastSheet({ day, from, refusedAtOpen, ...sheet }: TodaysProps) {
  const records = person.use();
  const { refused, savePerson } = useSilentSave(refusedAtOpen);
  const { adjust, view } = useView(
    (now, settings, i18n) => ({
      adjust: reckoningOf(settings),
      view: todaysFastView(day, from, now, settings, records, i18n),
    }),
    [day, from, records],
  );
  const choose = (choice: FastChoice) =>
    savePerson((now) => withFastChoice(now, choice, day, adjust)) && sheet.onClose();
  return <FastSheet {...sheet} view={view} refused={refused} onChoose={choose} testID={`fast.${from}`} />;
}

/** Changes a day's fast from the calendar. Shows nothing for days without one. */
export function CalendarFastSheet({ day, onClose }: { day: CivilDate; onClose: () => void }) {
  const records = person.use();
  const { refused, savePerson } = useSilentSave();
  const [open, setOpen] = useState(true);
  const view = useView(
    (now, settings, i18n) => calendarFastView(day, now, settings, records, i18n),
    [day, records],
  );
  // Keeps the last texts while the sheet slides out: the day may have none any more.
  const [shown, setShown] = useState(view);
  if (view && view !== shown) setShown(view);
  if (!shown) return null;
  const choose = (choice: 'fasting' | 'kept') =>
    savePerson((before) => withCalendarFast(before, choice, day, new Date(), settings.read())) &&
    setOpen(false);
  return (
    <FastSheet
      open={open}
      onClose={() => setOpen(false)}
      onGone={onClose}
      view={shown}
      refused={refused}
      onChoose={choose}
      testID="fast.calendar"
    />
  );
}

type Props<Choice> = Omit<SheetProps, 'day'> & {
  view: FastSheetView<Choice>;
  refused: string;
  onChoose: (choice: Choice) => void;
  testID: string;
};

function FastSheet<Choice extends string>({ view, refused, onChoose, testID, ...sheet }: Props<Choice>) {
  const { title, lead, line, ask, choices, note } = view;
  return (
    <Sheet {...sheet} title={title} subtitle={lead}>
      <View testID={testID} style={{ gap: 14 }}>
        {line && <Quote line={line} />}
        {ask && <Text style={text.body}>{ask}</Text>}
        {choices.length > 0 && <Choices label={ask || title} choices={choices} onChoose={onChoose} />}
        <Refused text={refused} />
        <Text style={text.fine}>{note}</Text>
      </View>
    </Sheet>
  );
}
