import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { withoutMasjid } from '@/core/masjid/add-form';
import {
  AFTER_MAX,
  AFTER_QUICK,
  firstIqamah,
  type IqamahValue,
  sheetStart,
  sheetValue,
} from '@/core/masjid/iqamah-edit';
import { iqamahEndsLine } from '@/core/masjid/iqamah-warnings';
import type { FardPrayer } from '@/core/prayer/terms';
import { Text } from '@/src/platform/text';
import { useView } from '@/src/state/use-view';
import { Chips } from '@/src/ui/controls/Chips';
import { Segmented } from '@/src/ui/controls/Segmented';
import { Stepper } from '@/src/ui/controls/Stepper';
import { TimeField } from '@/src/ui/controls/TimeField';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { SheetButtons } from './parts';

/** Says what is wrong with an iqamah, or "". */
export type Warn = (prayer: FardPrayer, value: IqamahValue) => string;

type Props = {
  open: boolean;
  prayer: FardPrayer;
  value: IqamahValue | null;
  warn?: Warn;
  /** The masjid is being added. */
  added?: boolean;
  onClose: () => void;
  /** Null takes the iqamah away. */
  onDone: (value: IqamahValue | null) => void;
};

/** Sets the iqamah of one prayer. */
export function IqamahSheet({ open, onClose, onDone, ...edited }: Props) {
  const { t, prayer: nameOf } = useI18n();
  const { prayer, value, warn, added = false } = edited;
  const first = useView(
    (now, of) => firstIqamah(prayer, added ? withoutMasjid(of) : of, now),
    [prayer, added],
  );
  const [draft, setDraft] = useState(() => sheetStart(prayer, value, first));
  const [wrong, setWrong] = useState(false);
  const [opened, setOpened] = useState({ open: false, prayer });
  if (opened.open !== open || opened.prayer !== prayer) {
    setOpened({ open, prayer });
    if (open) setDraft(sheetStart(prayer, value, first));
  }
  const title = t('masjidAdd.sheet.title', { prayer: nameOf(prayer) });
  const warning = warn?.(prayer, sheetValue(draft)) ?? '';
  const ends = useView(
    (now, of, i18n) =>
      open && draft.mode === 'at'
        ? iqamahEndsLine(added ? withoutMasjid(of) : of, now, i18n, prayer, draft.at)
        : '',
    [open, prayer, draft, added],
  );
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={title}
      subtitle={t('masjidAdd.sheet.sub')}
      footer={
        <SheetButtons wrong={wrong} onClear={() => onDone(null)} onDone={() => onDone(sheetValue(draft))} />
      }
    >
      <View style={styles.body}>
        <Segmented
          label={title}
          options={[
            { value: 'at', label: t('masjidAdd.sheet.at') },
            { value: 'after', label: t('masjidAdd.sheet.after') },
          ]}
          value={draft.mode}
          onChange={(mode) => setDraft({ ...draft, mode })}
        />
        {draft.mode === 'at' ? (
          <>
            <TimeField
              needed
              label={title}
              value={draft.at}
              onChange={(at) => at !== null && setDraft({ ...draft, at })}
              onWrong={setWrong}
            />
            <LiveText style={[text.help, styles.middle, warning !== '' && { color: color.gold }]}>
              {warning || ends || t('masjidAdd.sheet.hold')}
            </LiveText>
          </>
        ) : (
          <After minutes={draft.after} onChange={(after) => setDraft({ ...draft, after })} />
        )}
      </View>
    </Sheet>
  );
}

function After({ minutes, onChange }: { minutes: number; onChange: (minutes: number) => void }) {
  const { t, number } = useI18n();
  return (
    <>
      <View style={styles.after}>
        <Stepper
          label={t('masjidAdd.sheet.minutesAfter')}
          value={minutes}
          min={0}
          max={AFTER_MAX}
          onChange={onChange}
        />
        <Text style={[text.body, styles.unit]}>{t('masjidAdd.sheet.minutesAfter')}</Text>
      </View>
      <Chips
        label={t('masjidAdd.sheet.minutesAfter')}
        options={AFTER_QUICK.map((value) => ({ value: value as number, label: number(value) }))}
        value={minutes}
        onChange={onChange}
        style={styles.quick}
      />
    </>
  );
}

const styles = StyleSheet.create({
  body: { gap: 16 },
  middle: { textAlign: 'center' },
  after: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 18 },
  unit: { flexShrink: 1 },
  quick: { justifyContent: 'center' },
});
