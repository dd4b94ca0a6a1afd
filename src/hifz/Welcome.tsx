import { StyleSheet, View } from 'react-native';
import { termOf } from '@/core/hifz/side-view';
import { FitText } from '@/src/platform/fit-text';
import { Text } from '@/src/platform/text';
import { useSignsFit } from '@/src/quran/Names';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { Divider, Hero, IconRow } from './parts';

const PARTS_OF_DAY = [
  ['new', 'book'],
  ['recent', 'clock'],
  ['old', 'layers'],
] as const;

/** From this width on the title takes one line, and the text stands beside the large word. */
const ONE_LINE_WIDTH = 560;

/** Invites the user to set up their lessons. */
export function Welcome({ onSetup }: { onSetup: () => void }) {
  const i18n = useI18n();
  const { t } = i18n;
  const { width } = useLayout();
  const wide = width >= ONE_LINE_WIDTH;
  const terms = settings.use(({ hifz }) => hifz.terms);
  return (
    <View style={styles.welcome}>
      <Hero sign>
        <Text style={[text.label, styles.gold]}>{t('hifz.title')}</Text>
        <FitText
          role="heading"
          lines={2}
          least={0.7}
          style={[text.heading, useSignsFit() && styles.heroTitle]}
        >
          {t('hifzSide.welcome.title')}
        </FitText>
        <Text style={[text.lead, wide && styles.besideSign]}>{t('hifzSide.welcome.text')}</Text>
        <Button
          icon="gear"
          label={t('hifzSide.welcome.setup')}
          onPress={onSetup}
          style={styles.heroButton}
          testID="hifz.setup"
        />
      </Hero>
      <Divider>{t('hifzSide.welcome.day')}</Divider>
      {PARTS_OF_DAY.map(([part, icon]) => (
        <IconRow
          key={part}
          icon={icon}
          name={t(`hifz.today.${part}`)}
          term={termOf(part, terms, i18n)}
          detail={t(`hifzSide.welcome.${part}`)}
          last={part === 'old'}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  welcome: { width: '100%', maxWidth: 760, alignSelf: 'center' },
  gold: { color: color.gold },
  heroTitle: { paddingRight: 90 },
  besideSign: { paddingRight: 150 },
  heroButton: { marginTop: 14 },
});
