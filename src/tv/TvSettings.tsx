import { useLocalSearchParams } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { RowOf } from '@/core/settings/rows';
import { sentMark } from '@/core/tv/sent-changes';
import { tvRowPaths, tvShortList } from '@/core/tv/settings-rows';
import { tvTakesNow, tvTone } from '@/core/tv/status';
import { sentChangeText } from '@/core/tv/texts';
import { SettingRow } from '@/src/settings/SettingRow';
import { type SettingsTarget, useTarget } from '@/src/settings/target';
import { toast } from '@/src/state/toast';
import { tvs } from '@/src/state/tvs';
import { useMinute } from '@/src/ui/clock';
import { Segmented } from '@/src/ui/controls/Segmented';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { TextField } from '@/src/ui/controls/TextField';
import { useI18n } from '@/src/ui/i18n';
import { RowsPage } from '@/src/ui/RowsPage';
import { ControlRow, HelpText, LeadText, Lines, RowGroup } from '@/src/ui/rows';
import { TvNotFound } from './TvNotFound';
import { useTv } from './use-tv';

/** Changes the settings of a TV. */
export function TvSettings() {
  const { tv } = useLocalSearchParams<{ tv: string }>();
  const i18n = useI18n();
  const { t } = i18n;
  const now = useMinute();
  const view = useTv(tv);
  const target = useTarget();
  if (!view) return <TvNotFound />;

  const help = view.state
    ? t(tvTakesNow(tvTone(view, now)) ? 'tvs.set.help.on' : 'tvs.set.help.off')
    : t('tvs.status.never');
  return (
    <RowsPage title={t('tvs.set.title')} testID="tv.settings">
      <LeadText>{help}</LeadText>
      {target &&
        tvShortList(target.sections, target.read(), view.state?.settings).map(({ title, rows }) => (
          <RowGroup key={title} title={t(title)}>
            {rows.map((row) => {
              const change = sentMark(view.sent, tvRowPaths(row.id));
              const note = change ? sentChangeText(change, i18n) : '';
              return row.id === 'clock' && row.kind === 'options' ? (
                <Clock key={row.id} row={row} target={target} note={note} />
              ) : (
                <SettingRow key={row.id} row={row} target={target} apply={target.apply} note={note} />
              );
            })}
          </RowGroup>
        ))}
      <RowGroup title={t('tvs.set.group.tv')}>
        <Name key={view.pairing.name} tv={tv} name={view.pairing.name} />
      </RowGroup>
    </RowsPage>
  );
}

type ClockProps = { row: RowOf<'options'>; target: SettingsTarget; note: string };

const Clock = ({ row, target, note }: ClockProps) => (
  <ControlRow title={row.label} sub={note} testID={`settings.row.${row.id}`}>
    <Segmented
      label={row.label}
      options={row.options}
      value={row.get(target.read())}
      onChange={(clock) => target.apply((now) => row.set(now, clock), row)}
      style={styles.clock}
    />
  </ControlRow>
);

function Name({ tv, name }: { tv: string; name: string }) {
  const { t } = useI18n();
  const [typed, setTyped] = useState(name);
  const changed = typed.trim() !== '' && typed.trim() !== name;
  const save = async () => {
    if (changed && !(await tvs.rename(tv, typed))) toast(t('settings.saveFailed.phone'));
  };
  // Saves also if the user goes back without pressing Save. If they pressed it, the TV has another name by then.
  const leave = useEffectEvent(() => tvs.pairingOf(tv)?.name === name && save());
  useEffect(() => () => void leave(), []);
  return (
    <View style={styles.name}>
      <Lines title={t('tvs.name')} />
      <View style={styles.line}>
        <TextField
          testID="tv.name"
          label={t('tvs.name')}
          value={typed}
          onChangeText={setTyped}
          maxLength={40}
          returnKeyType="done"
          onSubmitEditing={save}
          style={styles.field}
        />
        {changed && <SmallButton testID="tv.name.save" label={t('tvs.name.save')} onPress={save} />}
      </View>
      <HelpText>{t('tvs.name.help')}</HelpText>
    </View>
  );
}

const styles = StyleSheet.create({
  name: { gap: 8, paddingVertical: 14, paddingHorizontal: 18 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  field: { flex: 1 },
  clock: { width: 168 },
});
