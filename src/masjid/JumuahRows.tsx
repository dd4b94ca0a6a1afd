import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { JUMUAH_SESSIONS_MAX } from '@/core/document/masjid-terms';
import {
  hasTime,
  JUMUAH_FIRST,
  type JumuahTimes,
  withJumuah,
  withJumuahPart,
} from '@/core/masjid/iqamah-edit';
import { sessionText } from '@/core/masjid/times-text';
import type { TextKey } from '@/core/text/en';
import { Text } from '@/src/platform/text';
import { Button } from '@/src/ui/controls/Button';
import { Segmented } from '@/src/ui/controls/Segmented';
import { TimeField } from '@/src/ui/controls/TimeField';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { Panel } from '@/src/ui/Panel';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { EditRow, SheetButtons } from './parts';

const nameKey = (at: number) => `masjidAdd.jumuah.${Math.min(at + 1, JUMUAH_SESSIONS_MAX)}` as TextKey;

type Props = { value: readonly JumuahTimes[]; onChange: (value: JumuahTimes[]) => void };

/** The Friday sessions. Each can be changed, and another one added. */
export function JumuahRows({ value, onChange }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const sessions = value.filter(hasTime);
  const [editing, setEditing] = useState({ open: false, at: 0, times: JUMUAH_FIRST });
  const close = () => setEditing({ ...editing, open: false });
  const edit = (at: number) => setEditing({ open: true, at, times: sessions[at] ?? JUMUAH_FIRST });
  const rows = sessions.map((times, at) => (
    <EditRow
      key={nameKey(at)}
      name={t(nameKey(at))}
      value={sessionText(i18n, times)}
      onPress={() => edit(at)}
    />
  ));
  const add = (
    <EditRow
      key="add"
      name=""
      missing={t(sessions.length > 0 ? 'masjidAdd.jumuah.another' : 'masjidAdd.jumuah.first')}
      onPress={() => edit(sessions.length)}
    />
  );
  return (
    <>
      <Panel>{sessions.length < JUMUAH_SESSIONS_MAX ? [...rows, add] : rows}</Panel>
      <JumuahSheet
        {...editing}
        onClose={close}
        onDone={(times) => {
          const others = [
            ...sessions.slice(0, editing.at),
            ...(times ? [times] : []),
            ...sessions.slice(editing.at + 1),
          ];
          onChange(others);
          close();
        }}
      />
    </>
  );
}

type SheetProps = {
  open: boolean;
  at: number;
  times: JumuahTimes;
  onClose: () => void;
  /** Null takes the session away. */
  onDone: (times: JumuahTimes | null) => void;
};

function JumuahSheet({ open, at, times, onClose, onDone }: SheetProps) {
  const i18n = useI18n();
  const { t } = i18n;
  const [draft, setDraft] = useState(times);
  const [part, setPart] = useState<keyof JumuahTimes>('khutbah');
  /** The times before this part was changed, so that the other one gives way only to its final value. */
  const [before, setBefore] = useState(times);
  const [wrong, setWrong] = useState(false);
  const [opened, setOpened] = useState(false);
  const begin = (from: JumuahTimes, at = part) => {
    setDraft(from);
    setBefore(from);
    setPart(at);
  };
  if (opened !== open) {
    setOpened(open);
    if (open) begin(times, times.khutbah === null ? 'prayer' : 'khutbah');
  }
  const title = t(nameKey(at));
  const minutes = draft[part];
  const other = part === 'khutbah' ? draft.prayer : draft.khutbah;
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={title}
      subtitle={t('masjidAdd.jumuah.sub')}
      footer={<SheetButtons wrong={wrong} onClear={() => onDone(null)} onDone={() => onDone(draft)} />}
    >
      <View style={styles.body}>
        <Segmented
          label={title}
          options={[
            { value: 'khutbah', label: t('jumuah.khutbah') },
            { value: 'prayer', label: t('jumuah.prayer') },
          ]}
          value={part}
          onChange={(chosen) => begin(draft, chosen)}
        />
        {minutes === null ? (
          <>
            <Text style={[text.help, styles.middle]}>{t('mtab.jumuah.notSet')}</Text>
            <Button
              outlined
              icon="plus"
              label={t(`mtab.jumuah.addPart.${part}`)}
              onPress={() => begin(withJumuahPart(draft, part, true))}
            />
          </>
        ) : (
          <>
            <TimeField
              key={part}
              needed
              label={t(`jumuah.${part}`)}
              value={minutes}
              onChange={(at) => at !== null && setDraft(withJumuah(before, part, at))}
              onWrong={setWrong}
            />
            {other !== null && (
              <Button
                outlined
                label={t(`mtab.jumuah.leaveOut.${part}`)}
                onPress={() => begin(withJumuahPart(draft, part, false))}
              />
            )}
          </>
        )}
        <LiveText style={[text.detail, styles.middle]}>{sessionText(i18n, draft)}</LiveText>
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 16 },
  middle: { textAlign: 'center' },
});
