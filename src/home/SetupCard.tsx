import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Text } from '@/src/platform/text';
import { Scene } from '@/src/stage/Scene';
import { Button } from '@/src/ui/controls/Button';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { UserTextSize } from '@/src/ui/UserTextSize';
import { CHROME_HEIGHT, Chrome, type ChromeDates, TopFade } from './Chrome';

/** Replaces the home while there are no prayer times: no place is chosen yet, or none can be calculated for it. */
export function SetupCard({ dates, placeChosen }: { dates: ChromeDates; placeChosen: boolean }) {
  const { t } = useI18n();
  const { top, left, right } = useSafeAreaInsets();
  return (
    <View style={styles.screen}>
      <Scene />
      <View
        testID="home.setup"
        style={[
          styles.place,
          { paddingTop: top + CHROME_HEIGHT + 12, paddingLeft: 18 + left, paddingRight: 18 + right },
        ]}
      >
        <UserTextSize>
          <Glass style={styles.card}>
            {placeChosen ? (
              <Text style={[text.lead, styles.text]}>{t('card.unavailable')}</Text>
            ) : (
              <>
                <Text role="heading" style={text.title}>
                  {t('today.setLocation')}
                </Text>
                <Text style={[text.lead, styles.text]}>{t('today.setLocation.help')}</Text>
              </>
            )}
            <Button
              label={t('today.chooseCity')}
              onPress={() => router.push('/location')}
              style={styles.button}
            />
          </Glass>
        </UserTextSize>
      </View>
      <TopFade />
      <Chrome dates={dates} tablet={useLayout().kind === 'tablet'} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: color.night },
  place: { alignItems: 'center' },
  card: { width: '100%', maxWidth: 560, padding: 24 },
  text: { marginTop: 4 },
  button: { marginTop: 20 },
});
