import { Pressable, StyleSheet, View } from 'react-native';
import { type PlayerSleep, SLEEP_OPTIONS, type SleepChoice } from '@/core/player/sleep';
import type { I18n } from '@/core/text/i18n';
import { Text } from '@/src/platform/text';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { quran } from './quran';

type Props = {
  open: boolean;
  onClose: () => void;
  onSaid?: (text: string) => void;
};

/** Chooses when the recitation stops by itself. */
export function SleepSheet({ open, onClose, onSaid }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const sleep = quran.use(({ player }) => player.sleep);
  const choose = (choice: SleepChoice | null) => {
    void quran.setSleep(choice);
    onClose();
    onSaid?.(toastText(choice, i18n));
  };
  return (
    <Sheet open={open} onClose={onClose} title={t('player.sleep.title')} subtitle={t('player.sleep.sub')}>
      <View testID="sleep" role="radiogroup" aria-label={t('player.sleep.title')}>
        {SLEEP_OPTIONS.map((option) => {
          const on = matches(sleep, option);
          return (
            <Pressable
              key={option}
              role="radio"
              aria-checked={on}
              onPress={() => choose(option)}
              style={({ pressed }) => [styles.row, pressed && { opacity: 0.8 }]}
            >
              <Icon name="sleep" size={20} color={on ? color.gold : color.aqua} />
              <Text style={[text.name, styles.words]}>{optionLabel(option, i18n)}</Text>
              {on && <Text style={[text.label, { color: color.gold }]}>{t('player.sleep.on')}</Text>}
            </Pressable>
          );
        })}
      </View>
      {sleep && (
        <Button outlined label={t('player.sleep.turnOff')} onPress={() => choose(null)} style={styles.off} />
      )}
    </Sheet>
  );
}

const matches = (sleep: PlayerSleep | null, option: SleepChoice) =>
  sleep?.kind === 'time' ? sleep.minutes === option : sleep?.kind === option;

function optionLabel(option: SleepChoice, { t, number }: I18n) {
  return typeof option === 'number'
    ? t('player.sleep.minutes', { n: number(option) })
    : t(`player.sleep.${option}`);
}

function toastText(choice: SleepChoice | null, { t, number }: I18n) {
  if (choice === null) return t('player.sleep.toast.off');
  return typeof choice === 'number'
    ? t('player.sleep.toast.minutes', { n: number(choice) })
    : t(`player.sleep.toast.${choice}`);
}

const styles = StyleSheet.create({
  row: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    borderBottomWidth: 1,
    borderBottomColor: 'rgba(246, 236, 216, 0.1)',
  },
  words: { flex: 1 },
  off: { marginTop: 20 },
});
