import { StyleSheet, View } from 'react-native';
import type { Point } from '@/core/geometry';
import { settings } from '@/src/state/settings';
import { color, font, tabular } from '@/src/ui/theme';
import { StageText } from '../pieces';
import { PLACE_TICK } from './ArcMarks';
import { useFalak } from './FalakProvider';

const LABEL_WIDTH = 120;
/** How far a label's box begins left of the point that it is aligned to. */
const LEFT_OF_POINT = { right: LABEL_WIDTH, center: LABEL_WIDTH / 2, left: 0 } as const;
const EDGE_MARGIN = 6;
/** The width of a letter or digit, in type sizes. */
const LETTER_WIDTH = 0.54;

const lineHeightOf = (fontSize: number) => Math.round(1.25 * fontSize);

/** The prayers' names and times by their gems, small enough that none is cut off at the stage's edge. */
export function PrayerLabels({ stageWidth }: { stageWidth: number }) {
  const { marks, labelSize } = useFalak();
  if (!marks) return null;
  const fittingSizes = marks.labels.map(({ x, align }, at) => {
    const room = { right: x, left: stageWidth - x, center: stageWidth }[align] - EDGE_MARGIN;
    return room / (LETTER_WIDTH * marks.gems[at].time.length);
  });
  const lineHeight = lineHeightOf(labelSize);
  const size = { fontSize: Math.min(labelSize, ...fittingSizes), lineHeight };
  return marks.labels.map(({ x, y, align }, at) => {
    const { prayer, name, time, state } = marks.gems[at];
    const look = [
      size,
      styles.label,
      { textAlign: align, color: state === 'on' ? color.gold : color.cream2 } as const,
    ];
    return (
      <View key={prayer} style={[styles.labelBox, { left: x - LEFT_OF_POINT[align], top: y - lineHeight }]}>
        <StageText numberOfLines={1} maxFontSizeMultiplier={1} style={look}>
          {name}
        </StageText>
        <StageText numberOfLines={1} maxFontSizeMultiplier={1} style={[look, styles.time]}>
          {time}
        </StageText>
      </View>
    );
  });
}

const NAME_WIDTH = 200;

/** The name of the user's place over its dot, after a dive. */
export function PlaceName({ x, y }: Point) {
  const { labelSize } = useFalak();
  const lineHeight = lineHeightOf(labelSize);
  const [place] = settings.use(({ location }) => location.label).split(',');
  return (
    <StageText
      numberOfLines={1}
      maxFontSizeMultiplier={1}
      style={[
        { fontSize: labelSize, lineHeight },
        styles.label,
        styles.place,
        { left: x - NAME_WIDTH / 2, top: y - PLACE_TICK - 4 - lineHeight },
      ]}
    >
      {place}
    </StageText>
  );
}

const styles = StyleSheet.create({
  labelBox: { position: 'absolute', width: LABEL_WIDTH },
  label: { fontFamily: font.textStrong },
  time: { ...tabular, fontFamily: font.numeral },
  place: { position: 'absolute', width: NAME_WIDTH, textAlign: 'center' },
});
