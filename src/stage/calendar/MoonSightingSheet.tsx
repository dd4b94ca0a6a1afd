import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { calendarToday } from '@/core/stage/calendar';
import { moonSightingSheet, type SightingSheetView } from '@/core/stage/sighting';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { TextLink } from '@/src/ui/controls/TextLink';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color, font } from '@/src/ui/theme';

/** Asks on which day the month began where the user is. */
export function MoonSightingSheet({ open, onClose }: { open: boolean; onClose: () => void }) {
  const [more, setMore] = useState(false);
  const view = useView(
    (now, chosen, i18n) => moonSightingSheet(now, chosen, i18n, { more, today: calendarToday(now, chosen) }),
    [more],
  );
  const choose = ({ adjustDays, chosen, toast: words }: SightingSheetView['rows'][number]) => {
    const saved =
      !chosen &&
      settings.update((now) =>
        now.hijriAdjustDays === adjustDays ? now : { ...now, hijriAdjustDays: adjustDays },
      );
    onClose();
    if (saved) toast(words);
  };
  return (
    <Sheet open={open} onClose={onClose} onGone={() => setMore(false)} title={view.title}>
      <View testID="calendar.sighting.sheet">
        <Text style={text.lead}>{view.lead}</Text>
        <Text role="heading" style={[text.label, styles.question]}>
          {view.question}
        </Text>
        <View role="radiogroup" aria-label={view.question} style={styles.rows}>
          {view.rows.map((row) => (
            <Pressable
              key={row.adjustDays}
              testID={`calendar.sighting.row.${row.adjustDays}`}
              role="radio"
              aria-checked={row.chosen}
              aria-label={`${row.date}. ${row.label}`}
              onPress={() => choose(row)}
              style={({ pressed }) => [styles.row, row.chosen && styles.chosen, pressed && styles.pressed]}
            >
              <View style={[styles.mark, row.chosen && styles.marked]}>
                {row.chosen && <View style={styles.dot} />}
              </View>
              <View style={styles.words}>
                <Text style={text.smallName}>{row.date}</Text>
                <Text style={text.help}>{row.label}</Text>
              </View>
            </Pressable>
          ))}
        </View>
        {view.more && <TextLink label={view.more} onPress={() => setMore(true)} />}
        <Text style={[text.fine, styles.note]}>{view.note}</Text>
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  question: { marginTop: 22, marginBottom: 10 },
  rows: { gap: 8, marginBottom: 6 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 52,
    paddingVertical: 9,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderColor: color.glassEdge,
    borderRadius: 16,
  },
  chosen: { borderColor: color.gold, backgroundColor: 'rgba(245, 194, 124, 0.08)' },
  pressed: { opacity: 0.75 },
  mark: {
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderColor: color.cream3,
    borderRadius: 10,
  },
  marked: { borderColor: color.gold },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: color.gold },
  words: { flex: 1 },
  note: { marginTop: 10, fontFamily: font.text },
});
