import { router } from 'expo-router';
import { useRef, useState } from 'react';
import { type ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import type { Settings } from '@/core/document/document';
import type { Field } from '@/core/document/settings-fields';
import { firstIqamah } from '@/core/masjid/iqamah-edit';
import { iqamahEndsLine, iqamahWarner } from '@/core/masjid/iqamah-warnings';
import { fixedIqamahField } from '@/core/settings/choices';
import { rowHelp, type SettingsRow } from '@/core/settings/rows';
import { findRow } from '@/core/settings/screens';
import { minutesLabel } from '@/core/text/date-forms';
import { Text } from '@/src/platform/text';
import { Button } from '@/src/ui/controls/Button';
import { Chips } from '@/src/ui/controls/Chips';
import { TimeField } from '@/src/ui/controls/TimeField';
import { useI18n } from '@/src/ui/i18n';
import { NotFound } from '@/src/ui/NotFound';
import { PAGE_WIDTH } from '@/src/ui/page';
import { RowsPage } from '@/src/ui/RowsPage';
import { FailedLine, SectionTitle } from '@/src/ui/rows';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { useScrollToRow } from '@/src/ui/use-scroll-to-row';
import { type SettingsTarget, useTarget } from './target';

const ONE_PM = 13 * 60;
const TIME_STEP_MINUTES = 5;
/** Height of a line of chips, with the gap below. */
const CHIP_LINE = 52;
/** The value of no chip. */
const NONE = -1;

/** Lets the user set or remove the time of a row, and goes back. */
export function TimeScreen({ row: id }: { row: string }) {
  const target = useTarget();
  if (!target) return null;
  const row = findRow(target.sections, id);
  if (row?.kind === 'time') return <TimeOf target={target} row={row} time={row} first={row.first} />;
  if (row?.kind !== 'iqamah') return <NotFound />;
  const { prayer } = row;
  return (
    <TimeOf
      target={target}
      row={row}
      time={fixedIqamahField(prayer, target.context.now)}
      first={(settings, now) => firstIqamah(prayer, settings, now)}
    />
  );
}

type Props = {
  target: SettingsTarget;
  row: SettingsRow;
  time: Field<number | null>;
  first?: (settings: Settings, now: Date) => number | null;
};

function TimeOf({ target, row, time, first }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const { context, apply } = target;
  const settings = target.use();
  const [minutes, setMinutes] = useState<number | null>(
    () => time.get(settings) ?? first?.(settings, context.now()) ?? ONE_PM,
  );
  const [wrong, setWrong] = useState(false);
  const [refused, setRefused] = useState(false);
  const columns = useWindowDimensions().width < PAGE_WIDTH ? 4 : 6;
  const [hour, minute] = minutes === null ? [NONE, NONE] : [Math.floor(minutes / 60), minutes % 60];
  const list = useRef<ScrollView>(null);
  const inSight = useScrollToRow(list, true);
  const linesAfter = Math.ceil(24 / columns) - 1 - Math.floor(hour / columns);
  const help = rowHelp(row, settings);
  const prayer = row.kind === 'iqamah' ? row.prayer : null;
  const now = context.now();
  const iqamah = prayer && minutes !== null && { prayer, minutes };
  const warning =
    iqamah && iqamahWarner(settings, now, i18n)(iqamah.prayer, { mode: 'at', minutes: iqamah.minutes });
  const ends = iqamah && !warning && iqamahEndsLine(settings, now, i18n, iqamah.prayer, iqamah.minutes);

  const save = (value: number | null) => {
    if (apply((now) => time.set(now, value), row)) router.back();
    else setRefused(true);
  };
  return (
    <RowsPage
      title={row.label}
      testID="settings.time"
      list={list}
      onLayout={inSight.onList}
      footer={
        <>
          {refused && <FailedLine text={t('settingsR3.saveFailed')} />}
          <View style={styles.buttons}>
            <Button outlined label={t('settings.notSet')} onPress={() => save(null)} style={styles.button} />
            <Button
              label={t('settings.save')}
              disabled={wrong}
              onPress={() => save(minutes)}
              style={styles.button}
            />
          </View>
          {help && <Text style={[text.help, styles.centred]}>{help}</Text>}
        </>
      }
    >
      <TimeField
        plain
        label={row.label}
        value={minutes}
        onChange={setMinutes}
        onWrong={setWrong}
        style={styles.time}
      />
      {warning && <Text style={[text.help, styles.centred, { color: color.gold }]}>{warning}</Text>}
      {ends && <Text style={[text.help, styles.centred]}>{ends}</Text>}
      <View
        onLayout={({ nativeEvent: { layout } }) =>
          inSight.onRow(layout.y + layout.height - linesAfter * CHIP_LINE)
        }
        style={styles.group}
      >
        <SectionTitle>{t('time.hour')}</SectionTitle>
        <Chips
          label={t('time.hour')}
          columns={columns}
          value={hour}
          onChange={(chosen) => setMinutes(chosen * 60 + Math.max(0, minute))}
          options={Array.from({ length: 24 }, (_, value) => ({
            value,
            label: minutesLabel(i18n, value * 60).replace(':00', ''),
          }))}
        />
      </View>
      <View style={styles.group}>
        <SectionTitle>{t('time.minute')}</SectionTitle>
        <Chips
          label={t('time.minute')}
          columns={columns}
          value={minute}
          onChange={(chosen) => setMinutes(Math.max(0, hour) * 60 + chosen)}
          options={Array.from({ length: 60 / TIME_STEP_MINUTES }, (_, n) => ({
            value: n * TIME_STEP_MINUTES,
            label: `:${i18n.number(n * TIME_STEP_MINUTES, 2)}`,
          }))}
        />
      </View>
    </RowsPage>
  );
}

const styles = StyleSheet.create({
  time: { marginTop: 20, marginBottom: 10 },
  centred: { textAlign: 'center' },
  group: { marginTop: 24 },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 4, marginBottom: 8 },
  button: { flex: 1 },
});
