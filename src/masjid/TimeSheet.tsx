import { Pressable, StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Props = {
  open: boolean;
  /** The prayer's name and its iqamah, which may be "". */
  prayer: string;
  time: string;
  sub: string;
  onClose: () => void;
  onWrong: () => void;
  /** Only for the user's own masjid. */
  onChange?: () => void;
  /** Only for a time that they typed over their masjid's. */
  onFollow?: () => void;
};

/** Lets the user change an iqamah, go back to the masjid's own time, or report a wrong one. */
export function TimeSheet({ open, prayer, time, sub, onClose, onWrong, onChange, onFollow }: Props) {
  const { t } = useI18n();
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('mtab.time.title', { prayer, time: time || '–' })}
      subtitle={sub}
    >
      {onChange && (
        <Choice
          icon="edit"
          title={t('mtab.time.change')}
          help={t('mtab.time.change.help', { prayer })}
          onPress={onChange}
        />
      )}
      {onFollow && (
        <Choice
          icon="retry"
          title={t('mtab.time.follow')}
          help={t('mtab.time.follow.help')}
          onPress={onFollow}
        />
      )}
      <Choice icon="flag" title={t('mtab.time.wrong')} help={t('mtab.time.wrong.help')} onPress={onWrong} />
    </Sheet>
  );
}

const Choice = (props: { icon: IconName; title: string; help: string; onPress: () => void }) => (
  <Pressable
    role="button"
    aria-label={props.title}
    accessibilityHint={props.help}
    onPress={props.onPress}
    style={({ pressed }) => [styles.choice, pressed && { backgroundColor: color.glassHighlight }]}
  >
    <Icon name={props.icon} size={21} color={color.aqua} />
    <View style={styles.words}>
      <Text style={text.smallName}>{props.title}</Text>
      <Text style={text.help}>{props.help}</Text>
    </View>
  </Pressable>
);

const styles = StyleSheet.create({
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    paddingVertical: 14,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: color.glassEdge,
  },
  words: { flex: 1, gap: 2 },
});
