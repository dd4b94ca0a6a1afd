import { useState } from 'react';
import type { IqamahValue } from '@/core/masjid/iqamah-edit';
import { FARD, type FardPrayer, type PerPrayer } from '@/core/prayer/terms';
import { minutesLabel } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { useI18n } from '@/src/ui/i18n';
import { Panel } from '@/src/ui/Panel';
import { IqamahSheet, type Warn } from './IqamahSheet';
import { EditRow } from './parts';

type Props = {
  value: PerPrayer<IqamahValue | null>;
  onChange: (prayer: FardPrayer, value: IqamahValue | null) => void;
  warn: Warn;
};

/** The iqamahs of the day. Each opens a sheet to set it. */
export function IqamahRows({ value, onChange, warn }: Props) {
  const i18n = useI18n();
  const [editing, setEditing] = useState({ open: false, prayer: FARD[0] as FardPrayer });
  const close = () => setEditing({ ...editing, open: false });
  return (
    <>
      <Panel>
        {FARD.map((prayer) => {
          const rule = value[prayer];
          return (
            <EditRow
              key={prayer}
              name={i18n.prayer(prayer)}
              value={rule && ruleText(rule, i18n)}
              missing={i18n.t('masjidAdd.iqamah.add')}
              spoken={rule ? ruleText(rule, i18n) : i18n.t('masjidAdd.iqamah.none')}
              warning={rule ? warn(prayer, rule) : ''}
              onPress={() => setEditing({ open: true, prayer })}
            />
          );
        })}
      </Panel>
      <IqamahSheet
        {...editing}
        added
        value={value[editing.prayer]}
        warn={warn}
        onClose={close}
        onDone={(rule) => {
          onChange(editing.prayer, rule);
          close();
        }}
      />
    </>
  );
}

const ruleText = ({ mode, minutes }: IqamahValue, i18n: I18n) =>
  mode === 'at'
    ? minutesLabel(i18n, minutes)
    : i18n.t('masjidAdd.iqamah.afterN', { minutes: i18n.count('minute', minutes) });
