import { Pressable, StyleSheet } from 'react-native';
import { settingsField, subfield } from '@/core/document/settings-fields';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** Shows or hides the English meaning in lessons. */
export function MeaningSwitch() {
  const { t } = useI18n();
  const on = settings.use(({ hifz }) => hifz.showMeaning);
  const flip = () => settings.update((now) => subfield(settingsField('hifz'), 'showMeaning').set(now, !on));
  return (
    <Pressable
      role="switch"
      aria-checked={on}
      aria-label={t('hifzLesson.meaning')}
      onPress={flip}
      style={({ pressed }) => [styles.meaning, pressed && { opacity: 0.7 }]}
    >
      <Text allowFontScaling={false} style={[text.chip, on ? styles.on : styles.off]}>
        {t('hifzLesson.meaning.glyph')}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  meaning: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  on: { color: color.aqua },
  off: { color: color.cream3, textDecorationLine: 'line-through' },
});
