import { router } from 'expo-router';
import { type ComponentProps, useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { placeLabel } from '@/core/home/calculation';
import { qiblaLayout } from '@/core/places/qibla-layout';
import { type QiblaView, qiblaView } from '@/core/places/qibla-view';
import { playHaptic } from '@/src/platform/haptics';
import { Text } from '@/src/platform/text';
import { useBottomSpace } from '@/src/player/mini-room';
import { Scene } from '@/src/stage/Scene';
import { useBarScrim } from '@/src/state/bar-scrim';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { useLayout, useSides } from '@/src/ui/layout';
import { GUTTER, page } from '@/src/ui/page';
import { StatusShade, useScrolled, withShade } from '@/src/ui/StatusShade';
import { text } from '@/src/ui/text-styles';
import { textEdge } from '@/src/ui/theme';
import { UserTextSize } from '@/src/ui/UserTextSize';
import { QiblaDial } from './QiblaDial';
import { QiblaFacts, QiblaHeading, QiblaNotes, QiblaStatus, QiblaTitle } from './QiblaWords';
import { useCompass } from './use-compass';
import { useTravelAsk } from './use-travel-ask';

/** The direction of the Kaaba from the user's place, and the way to turn towards it. */
export function QiblaScreen() {
  const i18n = useI18n();
  const { setupComplete, location } = settings.use(({ setupComplete, location }) => ({
    setupComplete,
    location,
  }));
  const place = useView((_, settings, i18n) => placeLabel(settings, i18n));
  const [reading, allow] = useCompass();
  const { chip, open, sheet } = useTravelAsk();
  const question = chip?.id === 'stillHere' ? { text: chip.text, onPress: open } : undefined;
  return (
    <View style={styles.screen}>
      <Scene dim />
      {setupComplete ? (
        <Qibla place={place} question={question} view={qiblaView(location, reading, i18n)} onAllow={allow} />
      ) : (
        <NoPlace />
      )}
      {sheet}
    </View>
  );
}

type Props = ComponentProps<typeof QiblaTitle> & { view: QiblaView; onAllow: () => void };

function Qibla({ view, onAllow, ...heading }: Props) {
  const { width, height, compact } = useLayout();
  const { column } = useSides();
  const insets = useSafeAreaInsets();
  const shade = useScrolled();
  const scrim = useBarScrim();
  const top = insets.top + (compact ? 16 : 8);
  const bottom = insets.bottom + useBottomSpace(true);
  const sides = { paddingLeft: column.left + GUTTER, paddingRight: column.right + GUTTER };
  const { facing } = view;
  useEffect(() => {
    if (facing) void playHaptic('success');
  }, [facing]);

  const { beside, size, row } = qiblaLayout({ width, height, top, bottom }, compact, {
    state: view.state,
    hasBearing: view.bearing !== null,
    notes: view.notes.map(({ note }) => note),
  });

  const dial = <QiblaDial view={view} size={size} />;
  const title = (
    <UserTextSize>
      <QiblaTitle {...heading} />
      {row && <QiblaHeading row={view.headingRow} />}
    </UserTextSize>
  );
  const words = (
    <UserTextSize>
      <QiblaStatus view={view} />
      <QiblaFacts facts={view.facts} />
      <QiblaNotes notes={view.notes} onAllow={onAllow} />
    </UserTextSize>
  );
  return (
    <>
      <ScrollView
        testID="qibla.scroll"
        {...withShade(scrim, shade.onScroll)}
        contentContainerStyle={[{ paddingTop: top, paddingBottom: bottom }, sides]}
      >
        {beside ? (
          <View style={styles.beside}>
            {dial}
            <View style={styles.words}>
              {title}
              {words}
            </View>
          </View>
        ) : (
          <View style={[page, styles.column]}>
            {title}
            <View style={styles.dial}>{dial}</View>
            {words}
          </View>
        )}
      </ScrollView>
      <StatusShade on={shade.on} />
    </>
  );
}

function NoPlace() {
  const { t } = useI18n();
  const { top } = useSafeAreaInsets();
  const { left } = useSides().at(top);
  return (
    <>
      <Text role="heading" style={[text.tab, styles.title, { top: top + 16, left: left + GUTTER }]}>
        {t('tab.qibla')}
      </Text>
      <View style={styles.noPlace}>
        <Text style={[text.lead, styles.help]}>{t('qibla.needLocation')}</Text>
        <Button
          label={t('today.chooseCity')}
          onPress={() => router.push('/location')}
          style={styles.choose}
          testID="qibla.chooseCity"
        />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  column: { alignItems: 'center' },
  dial: { marginTop: 12 },
  beside: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 44 },
  words: { flexShrink: 1, width: 320, alignItems: 'center' },
  title: { ...textEdge, position: 'absolute' },
  noPlace: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 20, padding: 24 },
  help: { ...textEdge, textAlign: 'center' },
  choose: { alignSelf: 'center', minWidth: 200 },
});
