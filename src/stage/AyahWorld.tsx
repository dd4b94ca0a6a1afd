import { useContext, useEffect } from 'react';
import { ActivityIndicator, Image, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { UPRIGHT_TEXT_CAP } from '@/core/home/hero-fit';
import { reckoningOf } from '@/core/masjid/reckoning';
import { recitalKey } from '@/core/player/ayah-recite';
import { placeDay, ramadanDay } from '@/core/prayer/hijri';
import { SCRIPT_LAYER } from '@/core/quran/script-verse';
import { quranCardView } from '@/core/quran/verse-card';
import { ayahOfTheDay, curatedVerses } from '@/core/quran/verses';
import { withLetterSpacing } from '@/src/platform/letter-spacing';
import { useAyahRecite } from '@/src/player/use-ayah-recite';
import { AyahText, useReadersScript } from '@/src/quran/AyahText';
import { useFontsLoaded } from '@/src/quran/fonts';
import { quranText } from '@/src/quran/text';
import { openReader } from '@/src/state/openers';
import { toast } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { useTextScale } from '@/src/ui/display';
import { Gradient } from '@/src/ui/Gradient';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { color, font } from '@/src/ui/theme';
import { useSidePadding } from './hero-parts';
import { Layer, Ornament, StageText } from './pieces';
import { AYAH_GLOW, AYAH_VIGNETTE } from './skies';
import { useShrinkToFit } from './use-shrink-to-fit';
import { StageActive } from './world-frame';
import type { WorldProps } from './worlds';

/** A night sky with the app's mark in it, large, faint and slowly turning. */
export function AyahGround({
  width,
  height,
  reducedMotion,
}: {
  width: number;
  height: number;
  reducedMotion: boolean;
}) {
  const awake = useContext(StageActive);
  const side = Math.min(620, 1.5 * Math.min(width, height));
  const place = { left: (width - side) / 2, top: 0.44 * height - side / 2, width: side, height: side };
  return (
    <View style={styles.ground}>
      <Gradient spec={AYAH_GLOW} style={styles.fill} />
      <Animated.View style={[styles.mark, place, !reducedMotion && SPIN, !awake && PAUSED]}>
        {/* Not expo-image's, which Android can't draw into the picture that is shared. */}
        <Image
          source={require('@/src/assets/app/velmo-mark.png')}
          resizeMode="contain"
          style={styles.picture}
        />
      </Animated.View>
      <Gradient spec={AYAH_VIGNETTE} style={styles.fill} />
    </View>
  );
}

const SPIN = {
  animationName: { from: { transform: [{ rotate: '0deg' }] }, to: { transform: [{ rotate: '360deg' }] } },
  animationDuration: '240s',
  animationIterationCount: 'infinite',
  animationTimingFunction: 'linear',
} as const;

const PAUSED = { animationPlayState: 'paused' } as const;

export const AyahSky = ({ frame: { width, height, reducedMotion } }: WorldProps) => (
  <AyahGround width={width} height={height} reducedMotion={reducedMotion} />
);

/** The verse of the day, to read and to hear. */
export function AyahWorld({ frame, onStage }: WorldProps) {
  const { width, height, top, bottom, tablet, shift } = frame;
  const i18n = useI18n();
  const view = useVerse();
  const script = SCRIPT_LAYER[useReadersScript()];
  useEffect(() => {
    if (onStage) quranText.ensure([script]);
  }, [onStage, script]);
  const recital = useAyahRecite();
  const { failed } = recital;
  useEffect(() => {
    if (failed) toast(i18n.t('quran.audioFailed'));
  }, [failed, i18n]);
  const room = height - top - 4 - bottom - 10;
  // Measures the verse again once its font is loaded.
  const { factor, fit, key } = useShrinkToFit(frame, `${view?.verse.ref}|${useFontsLoaded()}`, room);
  const scale = useTextScale();
  const sides = useSidePadding();
  if (!view) return null;

  const { verse, card } = view;
  const { surah, from, to } = verse;
  const mine = recital.key === recitalKey(surah, from);
  const status = mine ? recital.status : 'idle';
  const base = tablet ? 56 : Math.min(42, Math.max(32, 0.104 * width));
  const size = Math.round(base * SIZES[card.size] * factor);
  const meaning = {
    fontSize: scale(tablet ? 26 : 21) * factor,
    lineHeight: scale(tablet ? 36 : 29) * factor,
  };
  const low = room < ROOM_FOR_ORNAMENTS;
  const ornament = (
    <Layer shift={shift} depth={1} style={low && styles.low}>
      {!low && <Ornament />}
    </Layer>
  );
  return (
    <View
      pointerEvents="box-none"
      style={[styles.world, sides, { paddingTop: top + 4, paddingBottom: bottom + 10 }]}
    >
      <View
        key={key}
        testID="home.ayah.words"
        pointerEvents="box-none"
        onLayout={fit}
        style={[styles.words, { paddingHorizontal: tablet ? Math.max(26, width / 2 - 360) : 26 }]}
      >
        <Layer shift={shift} depth={1}>
          <StageText style={[styles.label, tablet && styles.largeLabel]}>
            {card.label.toUpperCase()}
          </StageText>
        </Layer>
        {ornament}
        {card.arabic !== '' && (
          <Layer shift={shift} depth={3}>
            <AyahText
              testID="home.ayah.arabic"
              verse={verse}
              size={size}
              heard={status === 'playing' ? recital.word : null}
              maxFontSizeMultiplier={UPRIGHT_TEXT_CAP}
              style={styles.arabic}
            />
          </Layer>
        )}
        {card.translation !== '' && (
          <Layer shift={shift} depth={2} style={low ? styles.closer : styles.below}>
            <StageText testID="home.ayah.translation" style={[styles.translation, meaning]}>
              {card.translation}
            </StageText>
          </Layer>
        )}
        <Layer shift={shift} depth={2} style={low ? styles.closer : styles.below}>
          <StageText style={[styles.reference, tablet && styles.largeReference]}>{card.reference}</StageText>
        </Layer>
        {ornament}
        <Layer shift={shift} depth={1} style={styles.actions}>
          <Pill
            testID="home.ayah.recite"
            icon={status === 'playing' ? 'stop' : 'play'}
            isBusy={status === 'fetching'}
            text={i18n.t(status === 'playing' ? 'home.ayah.stopShort' : 'stage.ayah.recite')}
            label={i18n.t(RECITE_LABELS[status])}
            lit={status !== 'idle'}
            onPress={() => recital.toggle(surah, from, to)}
          />
          <Pill
            testID="home.ayah.open"
            icon="book"
            text={i18n.t('stage.ayah.open')}
            label={`${i18n.t('stage.ayah.open')}. ${card.reference}`}
            onPress={() => openReader({ n: String(surah), ayah: String(from), from: 'ayah-of-day' })}
          />
        </Layer>
      </View>
    </View>
  );
}

/** A lower stage has no ornaments, so that the verse has more room. */
const ROOM_FOR_ORNAMENTS = 420;

const SIZES = { small: 0.66, medium: 0.82, large: 1 } as const;
const RECITE_LABELS = {
  idle: 'home.ayah.recite',
  fetching: 'home.ayah.fetching',
  playing: 'home.ayah.stop',
} as const;

type PillProps = {
  testID: string;
  icon: IconName;
  text: string;
  label: string;
  lit?: boolean;
  /** Shows a spinner instead of the icon. */
  isBusy?: boolean;
  onPress: () => void;
};

const Pill = ({ testID, icon, text, label, lit = false, isBusy = false, onPress }: PillProps) => (
  <Tap
    testID={testID}
    aria-label={label}
    aria-busy={isBusy}
    onPress={onPress}
    style={[styles.pill, lit && styles.litPill]}
    pressedStyle={styles.pressed}
  >
    {isBusy ? (
      <ActivityIndicator size={17} color={color.cream} />
    ) : (
      <Icon name={icon} size={17} color={color.cream} />
    )}
    <StageText numberOfLines={1} style={styles.pillText}>
      {text.toUpperCase()}
    </StageText>
  </Tap>
);

const useVerse = () =>
  useView((now, chosen, i18n) => {
    const day = placeDay(now, chosen.location.zone ?? '');
    const inRamadan = ramadanDay(day, reckoningOf(chosen)) !== null;
    const verse = ayahOfTheDay(curatedVerses(), day, inRamadan, chosen.quran.collection);
    return verse && { verse, card: quranCardView(verse, chosen, i18n) };
  });

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill },
  ground: { ...StyleSheet.absoluteFill, overflow: 'hidden', backgroundColor: '#05121c' },
  mark: { position: 'absolute', opacity: 0.04 },
  picture: { width: '100%', height: '100%' },
  world: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  words: { alignSelf: 'stretch', alignItems: 'center' },
  label: {
    ...withLetterSpacing(3.8),
    fontFamily: font.caps,
    fontSize: 11,
    lineHeight: 15,
    color: color.cream2,
  },
  largeLabel: { ...withLetterSpacing(4.3), fontSize: 12, lineHeight: 17 },
  arabic: {
    color: color.gold,
    textShadowColor: 'rgba(245, 194, 124, 0.35)',
    textShadowOffset: { width: 0, height: 0 },
    textShadowRadius: 18,
  },
  below: { marginTop: 10 },
  closer: { marginTop: 3 },
  low: { height: 5 },
  translation: { fontFamily: font.title, color: color.cream, textAlign: 'center' },
  reference: {
    fontFamily: font.text,
    fontSize: 15,
    lineHeight: 20,
    color: color.cream3,
    textAlign: 'center',
  },
  largeReference: { fontSize: 17, lineHeight: 23 },
  actions: { flexDirection: 'row', gap: 14 },
  pill: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingStart: 16,
    paddingEnd: 20,
    borderWidth: 1,
    borderColor: color.glassEdge,
    borderRadius: 22,
    backgroundColor: 'rgba(4, 16, 26, 0.55)',
  },
  litPill: { borderColor: color.aqua, backgroundColor: 'rgba(111, 224, 239, 0.16)' },
  pressed: { opacity: 0.7 },
  pillText: { fontFamily: font.caps, fontSize: 11.5, lineHeight: 16, letterSpacing: 1.6 },
});
