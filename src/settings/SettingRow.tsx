import { router } from 'expo-router';
import { rowHelp, rowValueText, type SettingsRow } from '@/core/settings/rows';
import { Stepper } from '@/src/ui/controls/Stepper';
import { ControlRow, InfoRow, NavRow, SwitchRow } from '@/src/ui/rows';
import { MasjidSiteRow } from './MasjidSiteRow';
import { TextRow } from './TextRow';
import type { SettingsTarget } from './target';

type Props = {
  row: SettingsRow;
  target: SettingsTarget;
  apply: SettingsTarget['apply'];
  /** Replaces the row's help. */
  note?: string;
};

/** Shows a setting with its control, or as a row that opens the screen to change it. */
export function SettingRow({ row, target, apply, note }: Props) {
  const { context, tv } = target;
  const testID = `settings.row.${row.id}`;
  const { value, sub, held } = target.use((settings) => ({
    value: rowValueText(context, row, settings),
    sub: note ?? rowHelp(row, settings),
    held: row.kind === 'switch' || row.kind === 'number' ? row.get(settings) : null,
  }));
  const words = { title: row.label, sub };
  const whose = tv ? { tv } : {};
  const params = { ...whose, row: row.id };
  switch (row.kind) {
    case 'switch': {
      const toggle = () => apply((now) => row.set(now, !row.get(now)), row);
      return <SwitchRow {...words} on={held === true} onToggle={toggle} testID={testID} />;
    }
    case 'number':
      return (
        <ControlRow {...words} testID={testID}>
          <Stepper
            label={row.label}
            value={Number(held)}
            min={row.min}
            max={row.max}
            step={row.step}
            format={row.text}
            onChange={(next) => apply((now) => row.set(now, next), row)}
          />
        </ControlRow>
      );
    case 'text':
      return (
        <TextRow
          row={row}
          value={value}
          help={words.sub}
          onText={(text) => apply((now) => row.set(now, text), row)}
        />
      );
    case 'masjidUrl':
      return <MasjidSiteRow row={row} target={target} />;
    case 'action':
      return row.ok ? (
        <NavRow {...words} value={value} onPress={row.ok} testID={testID} />
      ) : (
        <InfoRow {...words} value={value} testID={testID} />
      );
    case 'options':
    case 'adhan':
      return (
        <NavRow
          {...words}
          value={value}
          onPress={() => router.push({ pathname: '/choose', params })}
          testID={testID}
        />
      );
    case 'iqamah':
      return (
        <NavRow
          {...words}
          value={value}
          onPress={() => router.push({ pathname: '/iqamah', params: { ...whose, prayer: row.prayer } })}
          testID={testID}
        />
      );
    case 'time':
      return (
        <NavRow
          {...words}
          value={value}
          onPress={() => router.push({ pathname: '/time', params })}
          testID={testID}
        />
      );
  }
}
