import { StyleSheet, View } from 'react-native';
import type { TextKey } from '@/core/text/en';
import { Text } from '@/src/platform/text';
import { useI18n } from '@/src/ui/i18n';
import { color, font } from '@/src/ui/theme';

/** A quiet page that holds its title alone. */
export function PlainPage({ title }: { title: TextKey }) {
  const i18n = useI18n();
  return (
    <View style={styles.page}>
      <Text role="heading" style={styles.title}>
        {i18n.t(title)}
      </Text>
      <View style={styles.rule} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 18,
    padding: 24,
    backgroundColor: color.night,
  },
  title: { color: color.cream, fontFamily: font.title, fontSize: 36, textAlign: 'center' },
  rule: { width: 48, height: 1, backgroundColor: color.goldLine },
});
