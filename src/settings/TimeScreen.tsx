import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { iqamahEndsLine, iqamahWarner } from '@/core/masjid/outside';
import { iqamahTime } from '@/core/settings/choices';
import { type Field, rowHelp, type SettingsRow } from '@/core/settings/rows';
import { findRow } from '@/core/settings/screens';
import { minutesLabel } from '@/core/text/date-forms';
import { Text } from '@/src/platform/text';
import { FailedLine, SectionTitle } from '@/src/settings/kit';
import { SettingsPage } from '@/src/settings/SettingsPage';
import { type SettingsTarget, useTarget } from '@/src/settings/target';
import { Button } from '@/src/ui/controls/Button';
import { Chips } from '@/src/ui/controls/Chips';
import { TimeField } from '@/src/ui/controls/TimeField';
import { useI18n } from '@/src/ui/i18n';
import { Nowhere } from '@/src/ui/Nowhere';
import { PAGE_WIDTH } from '@/src/ui/page';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

const ONE_PM = 13 * 60;
const TIME_STEP_MINUTES = 5;

/** Lets one choose the time of a row, or take it away, and goes back. */
export function TimeScreen({ row: id }: { row: string }) {
  const target = useTarget();
  if (!target) return null;
  const row = findRow(target.sections, id);
  if (row?.kind === 'time') return <TimeOf target={target} row={row} time={row} />;
  if (row?.kind !== 'iqamah') return <Nowhere />;
  return <TimeOf target={target} row={row} time={iqamahTime(row.prayer, target.context.now)} />;
}

type Props = { target: SettingsTarget; row: SettingsRow; time: Field<number | null> };

function TimeOf({ target, row, time }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const { context, apply } = target;
  const settings = target.use();
  const [minutes, setMinutes] = useState(time.get(settings) ?? ONE_PM);
  const [refused, setRefused] = useState(false);
  const columns = useWindowDimensions().width < PAGE_WIDTH ? 4 : 6;
  const hour = Math.floor(minutes / 60);
  const minute = minutes % 60;
  const help = rowHelp(row, settings);
  const prayer = row.kind === 'iqamah' ? row.prayer : null;
  const now = context.now();
  const warning = prayer && iqamahWarner(settings, now, i18n)(prayer, { mode: 'at', minutes });
  const ends = prayer && !warning && iqamahEndsLine(settings, now, i18n, prayer, minutes);

  const save = (value: number | null) => {
    if (apply((now) => time.set(now, value), row)) router.back();
    else setRefused(true);
  };
  return (
    <SettingsPage title={row.label} testID="settings.time">
      <TimeField plain label={row.label} value={minutes} onChange={setMinutes} style={styles.time} />
      {warning && <Text style={[text.help, styles.centred, { color: color.gold }]}>{warning}</Text>}
      {ends && <Text style={[text.help, styles.centred]}>{ends}</Text>}
      <View style={styles.group}>
        <SectionTitle>{t('time.hour')}</SectionTitle>
        <Chips
          label={t('time.hour')}
          columns={columns}
          value={hour}
          onChange={(chosen) => setMinutes(chosen * 60 + minute)}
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
          onChange={(chosen) => setMinutes(hour * 60 + chosen)}
          options={Array.from({ length: 60 / TIME_STEP_MINUTES }, (_, n) => ({
            value: n * TIME_STEP_MINUTES,
            label: `:${i18n.number(n * TIME_STEP_MINUTES, 2)}`,
          }))}
        />
      </View>
      <View style={styles.buttons}>
        <Button ghost label={t('settings.notSet')} onPress={() => save(null)} style={styles.button} />
        <Button label={t('settings.save')} onPress={() => save(minutes)} style={styles.button} />
      </View>
      {refused && <FailedLine text={t('settingsR3.saveFailed')} />}
      {help && <Text style={[text.help, styles.centred]}>{help}</Text>}
    </SettingsPage>
  );
}

const styles = StyleSheet.create({
  time: { marginTop: 20, marginBottom: 10 },
  centred: { textAlign: 'center' },
  group: { marginTop: 24 },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 32, marginBottom: 12 },
  button: { flex: 1 },
});
