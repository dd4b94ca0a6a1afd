import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { UPRIGHT_TEXT_CAP } from '@/core/home/hero-fit';
import { FitText } from '@/src/platform/fit-text';
import { withLetterSpacing } from '@/src/platform/letter-spacing';
import { useTextScale } from '@/src/ui/display';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { color, font, stageEdge, tabular } from '@/src/ui/theme';
import { HeroTimes } from '../HeroTimes';
import { Layer, StageText } from '../pieces';
import { useHomeView } from '../use-home-view';
import type { WorldProps } from '../worlds';
import { useFalak } from './FalakProvider';
import { MoonButton } from './MoonButton';
import { ScreenReaderButton, squareAround } from './ScreenReaderButton';

/** Words that are drawn smaller than this go without the hint. */
const MIN_HINT_SCALE = 0.85;

/** The words under the dial or beside it. Touches anywhere on the stage go to the dial; the buttons are for screen readers. */
export function FalakWorld({ frame, model }: WorldProps) {
  const { tablet, shift, width } = frame;
  const i18n = useI18n();
  const scale = useTextScale();
  const falak = useFalak();
  const hero = useHero(model);
  const { previewTime, hint, marks, wordsTop, column, wordsScale, gesture } = falak;
  const hintText = hint ? i18n.t('stage.falak.hint') : '';
  const line = hero.line.map(({ text }) => text).join('');
  const description = [
    i18n.t('stage.mode.falak'),
    previewTime,
    `${hero.label} ${hero.name} ${hero.begins.time}`,
    line,
    hintText,
  ]
    .filter(Boolean)
    .join('. ');
  return (
    <GestureDetector gesture={gesture}>
      <View testID="home.falak.dial" style={styles.fill}>
        <View
          testID="home.falak.words"
          accessible
          role="img"
          aria-label={description}
          pointerEvents="none"
          onLayout={({ nativeEvent }) => falak.onWordsHeight(Math.ceil(nativeEvent.layout.height))}
          style={[
            styles.words,
            { top: wordsTop, transform: [{ scale: wordsScale }], transformOrigin: 'top' },
            column,
          ]}
        >
          <Layer shift={shift} depth={1} style={styles.labelRow}>
            <StageText style={styles.label}>{hero.label.toUpperCase()}</StageText>
            {previewTime && (
              <View testID="home.falak.preview" style={styles.preview}>
                <StageText numberOfLines={1} style={styles.previewText}>
                  {previewTime}
                </StageText>
                <Icon name="close" size={12} color={color.gold} />
              </View>
            )}
          </Layer>
          <Layer shift={shift} depth={3} style={styles.wide}>
            <FitText scaleCap={UPRIGHT_TEXT_CAP} style={[styles.name, tablet && styles.largeName]}>
              {hero.name.toUpperCase()}
            </FitText>
          </Layer>
          <Layer shift={shift} depth={2} style={styles.times}>
            <HeroTimes
              hero={hero}
              big={false}
              tablet={tablet}
              cap={UPRIGHT_TEXT_CAP}
              width={column?.width ?? width}
            />
          </Layer>
          <Layer shift={shift} depth={2}>
            <StageText style={[styles.line, { fontSize: scale(tablet ? 21 : 18) }]}>
              {hero.line.map(({ text, value }, at) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: pieces of one text have no other name than their place
                <StageText key={at} style={value && styles.value}>
                  {text}
                </StageText>
              ))}
            </StageText>
          </Layer>
          {hint && wordsScale > MIN_HINT_SCALE && (
            <Layer shift={shift} depth={1} style={styles.wide}>
              <FitText least={0.7} scaleCap={UPRIGHT_TEXT_CAP} style={styles.hint}>
                {hintText}
              </FitText>
            </Layer>
          )}
        </View>
        {previewTime && (
          <ScreenReaderButton
            testID="home.falak.backToNow"
            label={previewTime}
            hint={i18n.t('stage.falak.backToNow')}
            onPress={falak.backToNow}
            box={{ left: 0, top: wordsTop, width: '100%', height: 28 }}
          />
        )}
        {marks?.gems.map(({ prayer, name, time, x, y }) => (
          <ScreenReaderButton
            key={prayer}
            testID={`home.falak.gem.${prayer}`}
            label={`${name} ${time}`}
            onPress={() => falak.tapGem(prayer)}
            box={squareAround(x, y, 48)}
          />
        ))}
        <MoonButton />
      </View>
    </GestureDetector>
  );
}

/** The home's hero, or the same for the moment that the falak previews. */
function useHero(model: WorldProps['model']) {
  const hero = useHomeView(model, (view) => view.hero);
  const { ownWords, view } = useFalak();
  if (!ownWords) return hero;
  const { label, prayer, name, begins, beginsLabel, iqamah, iqamahLabel, line } = view;
  return {
    ...hero,
    label,
    prayer,
    name,
    line,
    steps: undefined,
    begins: { label: beginsLabel, time: begins },
    iqamah: iqamah === null ? null : { label: iqamahLabel, time: iqamah },
  };
}

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill },
  words: { position: 'absolute', left: 0, right: 0, alignItems: 'center', paddingHorizontal: 16 },
  wide: { alignSelf: 'stretch', alignItems: 'center' },
  labelRow: { minHeight: 24, flexDirection: 'row', alignItems: 'center', gap: 12 },
  label: { ...withLetterSpacing(4.6), fontFamily: font.caps, fontSize: 11, color: color.cream2 },
  preview: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 10,
    paddingVertical: 3,
    borderWidth: 1,
    borderColor: color.gold,
    borderRadius: 99,
  },
  previewText: { ...tabular, fontFamily: font.ui, fontSize: 12, lineHeight: 16, color: color.gold },
  name: {
    ...stageEdge,
    ...withLetterSpacing(10.2),
    fontFamily: font.caps,
    fontSize: 30,
    lineHeight: 34,
    color: color.cream,
  },
  largeName: { ...withLetterSpacing(12.9), fontSize: 38, lineHeight: 42 },
  times: { alignSelf: 'stretch', marginTop: 14 },
  line: { ...tabular, marginTop: 14, fontFamily: font.textStrong, color: color.cream2, textAlign: 'center' },
  value: { color: color.gold },
  hint: {
    ...stageEdge,
    marginTop: 6,
    fontFamily: font.text,
    fontSize: 13,
    lineHeight: 17,
    color: color.cream3,
    textAlign: 'center',
  },
});
