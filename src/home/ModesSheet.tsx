import { StyleSheet, View } from 'react-native';
import { settingsField, subfield } from '@/core/document/settings-fields';
import type { TextKey } from '@/core/text/en';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { Switch } from '@/src/ui/controls/Switch';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Flag = 'ayah' | 'names' | 'falak' | 'calendar';

const MODES: readonly { flag?: Flag; title: TextKey; help: TextKey }[] = [
  { title: 'stage.mode.prayer', help: 'modes.prayer.help' },
  { flag: 'ayah', title: 'stage.mode.ayah', help: 'modes.ayah.help' },
  { flag: 'names', title: 'stage.mode.names', help: 'modes.asma.help' },
  { flag: 'falak', title: 'stage.mode.falak', help: 'modes.falak.help' },
  { flag: 'calendar', title: 'stage.mode.calendar', help: 'modes.calendar.help' },
];

type Props = {
  open: boolean;
  onClose: () => void;
  /** Whether the falak's pictures can be loaded at present. */
  falakOk: boolean;
};

/** Chooses the worlds that the home's stage turns between. */
export function ModesSheet({ open, onClose, falakOk }: Props) {
  const { t } = useI18n();
  const shown = settings.use(({ ambient }) => ambient);
  const flip = (flag: Flag) =>
    settings.update((now) => subfield(settingsField('ambient'), flag).set(now, !now.ambient[flag]));
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('modes.title')}
      subtitle={t('modes.help')}
      closeLabel={t('modes.done')}
      footer={<Button label={t('modes.done')} onPress={onClose} />}
    >
      {MODES.map(({ flag, title, help }) => (
        <View key={title} style={styles.row}>
          <View style={styles.words}>
            <Text style={text.smallName}>{t(title)}</Text>
            <Text style={text.help}>
              {t(flag === 'falak' && !falakOk ? 'modes.falak.unavailable' : help)}
            </Text>
          </View>
          {flag ? (
            <Switch on={shown[flag]} label={t(title)} onPress={() => flip(flag)} />
          ) : (
            <Text style={text.label}>{t('modes.always')}</Text>
          )}
        </View>
      ))}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    paddingVertical: 13,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: color.glassEdge,
  },
  words: { flex: 1, gap: 1 },
});
