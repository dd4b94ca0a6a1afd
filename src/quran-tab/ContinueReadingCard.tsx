import { StyleSheet, View } from 'react-native';
import { withActiveReading } from '@/core/document/updaters';
import { continueCardView } from '@/core/quran-tab/readings';
import { Text } from '@/src/platform/text';
import { selectedProps } from '@/src/platform/toggle-props';
import { READING_INK } from '@/src/quran/inks';
import { SurahCardHead } from '@/src/quran/Names';
import { useOpenAyah } from '@/src/state/reader-pane';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { useLayout } from '@/src/ui/layout';
import { ProgressBar } from '@/src/ui/ProgressBar';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, radius, tabular } from '@/src/ui/theme';
import { tabStyles } from './styles';

const GROUND: GradientSpec = {
  linear: 135,
  stops: [
    [0, '#15495a'],
    [0.55, '#0d3042'],
    [1, '#0a2433'],
  ],
};

const LOW_WIDTH = 560;

/** Continues the active reading with one tap, and switches between readings. */
export function ContinueReadingCard({ large, onReadings }: { large: boolean; onReadings: () => void }) {
  const { t } = useI18n();
  const open = useOpenAyah();
  const view = useView((_, settings, i18n) => continueCardView(settings, i18n));
  const { surah, ayah, readings } = view;
  // A low window has no room for the buttons under the words.
  const { compact, width } = useLayout();
  const low = compact && width >= LOW_WIDTH;
  const tint = READING_INK[view.color];
  const buttons = (
    <View style={[styles.buttons, low && styles.upright]}>
      <Button
        testID="quran.continue.go"
        icon="book"
        label={view.go}
        onPress={() => open({ surah, ayah })}
        style={styles.go}
      />
      <Button
        outlined
        icon="play"
        label={t('qtab.continue.listen')}
        onPress={() => open({ surah, ayah }, true)}
        style={styles.listen}
      />
    </View>
  );
  return (
    <View testID="quran.continue" style={[styles.card, { borderColor: `${tint}88` }]}>
      <Gradient spec={GROUND} style={StyleSheet.absoluteFill} />
      <View style={low && styles.row}>
        <View accessible role="group" aria-label={view.label} style={[styles.words, low && styles.shares]}>
          <SurahCardHead kicker={view.kicker} tint={tint} title={view.name} surah={surah} large={large} />
          <Text style={text.detail}>{view.detail}</Text>
          <View style={styles.bar}>
            <ProgressBar progress={view.fraction} tint={tint} />
          </View>
          <View style={styles.under}>
            <Text style={[text.help, tabular]}>{view.pageLine}</Text>
            <Text style={[text.help, tabular]}>{view.percentLine}</Text>
          </View>
        </View>
        {low && buttons}
      </View>
      <View style={styles.readings}>
        {readings.map(({ id, name, color: own, active, plan }) => (
          <Tap
            key={id}
            aria-label={chipLabel(name, active, plan)}
            {...selectedProps(active)}
            onPress={() => active || settings.update((now) => withActiveReading(now, id))}
            style={[styles.reading, active && { borderColor: READING_INK[own] }]}
            pressedStyle={!active && tabStyles.pressed}
          >
            <View style={[styles.dot, { backgroundColor: READING_INK[own] }]} />
            <Text numberOfLines={1} style={[text.chip, styles.shrinks]}>
              {name}
            </Text>
            {plan && (
              <View testID={`reading.flag.${id}`}>
                <Icon name="flag" size={14} color={color.gold} />
              </View>
            )}
          </Tap>
        ))}
        <Tap
          aria-label={t('qtab.readings.open')}
          onPress={onReadings}
          style={[styles.reading, styles.more]}
          pressedStyle={tabStyles.pressed}
        >
          {readings.length > 1 ? (
            <Icon name="more" size={18} color={color.cream2} />
          ) : (
            <Text style={[text.chip, { color: color.cream2 }]}>{t('qtab.readings.add')}</Text>
          )}
        </Tap>
      </View>
      {!low && buttons}
    </View>
  );

  function chipLabel(name: string, active: boolean, plan: boolean) {
    if (active) return plan ? t('plan.strip.has', { name }) : name;
    return t(plan ? 'plan.strip.switchHas' : 'qtab.readings.switchTo', { name });
  }
}

const styles = StyleSheet.create({
  card: { overflow: 'hidden', gap: 14, padding: 18, borderWidth: 1, borderRadius: radius.card },
  row: { flexDirection: 'row', alignItems: 'center', gap: 20 },
  words: { gap: 3 },
  shares: { flex: 1 },
  bar: { marginTop: 10, marginBottom: 4 },
  under: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: 12 },
  shrinks: { flexShrink: 1 },
  readings: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  reading: {
    minHeight: 44,
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderRadius: 22,
    borderColor: color.glassEdge,
  },
  more: { borderStyle: 'dashed' },
  dot: { width: 9, height: 9, borderRadius: 5 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  upright: { width: 180, flexDirection: 'column', flexWrap: 'nowrap' },
  go: { flexGrow: 2, minWidth: 150, alignSelf: 'auto' },
  listen: { flexGrow: 1, minWidth: 110, alignSelf: 'auto', borderColor: color.aqua },
});
