import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  type FastsCardView,
  fastsCardView,
  type ShawwalCardView,
  type ShawwalFast,
  shawwalCardView,
  shawwalWhichView,
} from '@/core/companion/counting';
import { withMadeUp, withoutMadeUp } from '@/core/companion/fast-records';
import { fastedTodayIs, withoutFastOn, withShawwalFast } from '@/core/companion/shawwal';
import type { PersonRecords } from '@/core/document/records';
import type { CivilDate } from '@/core/prayer/civil-date';
import { todayAt } from '@/core/prayer/civil-date';
import { Choices } from '@/src/companion/Choices';
import { Card, Quote, Refused } from '@/src/companion/parts';
import { useSilentSave } from '@/src/companion/use-silent-save';
import { Text } from '@/src/platform/text';
import { person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { toastUndo } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { Count, Dots } from './Count';

// A card counts for the day that it was drawn for, also when it is pressed just after midnight.

/** The fasts of Ramadan that are still to be made up. */
export function useFastsCard() {
  const records = person.use();
  const [turn, setTurn] = useState(0);
  const { today, view } = useView(
    (now, settings, i18n) => ({
      today: todayAt(now, settings),
      view: fastsCardView(now, settings, records, i18n, turn),
    }),
    [records, turn],
  );
  return view && <FastsCard view={view} today={today} onNextLine={() => setTurn(turn + 1)} />;
}

type FastsCardProps = { view: FastsCardView; today: CivilDate; onNextLine: () => void };

function FastsCard({ view, today, onNextLine }: FastsCardProps) {
  const { refused, savePerson } = useSilentSave();
  const offerUndo = useOfferUndo();
  const { heading, title, sub, notes, dots, line, action, yesterday } = view;
  return (
    <Card tone="gold" heading={heading} refused={refused} testID="companion.fasts">
      <View>
        <Title title={title} more={sub} />
        {notes.map((note) => (
          <Text key={note} style={text.detail}>
            {note}
          </Text>
        ))}
      </View>
      <Dots dots={dots} tone="gold" />
      {line && <Quote line={line} onPress={onNextLine} />}
      <Count
        action={action}
        yesterday={yesterday}
        tone="gold"
        onCount={() => savePerson((now) => withMadeUp(now, today))}
        onUndo={() => savePerson((now) => withoutMadeUp(now, today))}
        onYesterday={(day) =>
          savePerson((now) => withMadeUp(now, day)) && offerUndo((now) => withoutMadeUp(now, day))
        }
      />
    </Card>
  );
}

/** The six fasts of Shawwal. */
export function useShawwalCard() {
  const records = person.use();
  const { now, view } = useView(
    (now, settings, i18n) => {
      const view = shawwalCardView(now, settings, records, i18n);
      return { now: view && now, view };
    },
    [records],
  );
  return view && now && <ShawwalCard view={view} now={now} />;
}

function ShawwalCard({ view, now }: { view: ShawwalCardView; now: Date }) {
  const { refused, savePerson } = useSilentSave();
  const offerUndo = useOfferUndo();
  const { heading, title, count, left, dots, line, action, yesterday, complete, note } = view;
  const today = todayAt(now, settings.read());
  // Keeps the day while the sheet slides out.
  const [asked, setAsked] = useState({ day: today, open: false });

  const keep = (day: CivilDate, which: ShawwalFast) => {
    const saved = savePerson((records) =>
      which === 'six' ? withShawwalFast(records, day, settings.read()) : withMadeUp(records, day),
    );
    if (saved && day !== today) offerUndo((records) => withoutFastOn(records, day));
    return saved;
  };
  const fasted = (day: CivilDate) => {
    const which = fastedTodayIs(now, settings.read(), person.read(), day);
    if (which === 'ask') setAsked({ day, open: true });
    else if (which) keep(day, which);
  };
  return (
    <Card tone="aqua" heading={heading} refused={refused} testID="companion.shawwal">
      <View>
        <Title title={title} more={count} />
        <Text style={text.detail}>{left}</Text>
      </View>
      <Dots dots={dots} tone="aqua" />
      <Quote line={line} />
      {!action && <Text style={text.name}>{complete}</Text>}
      <Count
        action={action}
        yesterday={yesterday}
        tone="aqua"
        onCount={() => fasted(today)}
        onUndo={() => savePerson((records) => withoutFastOn(records, today))}
        onYesterday={fasted}
      />
      <Text style={text.fine}>{note}</Text>
      <WhichFastSheet
        open={asked.open}
        ofYesterday={asked.day !== today}
        refused={refused}
        onClose={() => setAsked({ ...asked, open: false })}
        onChoose={(which) => keep(asked.day, which) && setAsked({ ...asked, open: false })}
      />
    </Card>
  );
}

/** Offers undo in a toast: once yesterday's fast is counted, its card may be gone. */
function useOfferUndo() {
  const { t } = useI18n();
  return (undo: (records: PersonRecords) => PersonRecords) =>
    toastUndo(t('fast.card.accepted'), () => person.update(undo));
}

type WhichFastProps = {
  open: boolean;
  ofYesterday: boolean;
  refused: string;
  onClose: () => void;
  onChoose: (which: ShawwalFast) => void;
};

function WhichFastSheet({ open, ofYesterday, refused, onClose, onChoose }: WhichFastProps) {
  const { title, lead, choices, note } = shawwalWhichView(useI18n(), ofYesterday);
  return (
    <Sheet open={open} onClose={onClose} title={title} subtitle={lead}>
      <View testID="companion.which" style={styles.sheet}>
        <Choices label={title} choices={choices} onChoose={onChoose} />
        <Refused text={refused} />
        <Text style={text.fine}>{note}</Text>
      </View>
    </Sheet>
  );
}

const Title = ({ title, more }: { title: string; more: string }) => (
  <Text style={[text.cardTitle, tabular]}>
    {title}
    <Text style={{ color: color.cream2 }}> · {more}</Text>
  </Text>
);

const styles = StyleSheet.create({ sheet: { gap: 16 } });
