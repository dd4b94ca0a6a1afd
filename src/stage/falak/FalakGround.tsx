import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';
import Animated, { interpolate, useAnimatedStyle } from 'react-native-reanimated';
import { boxOnStage, hourMarks } from '@/core/stage/falak/marks';
import { type FalakRender, falakMoonUrl } from '@/core/stage/falak/render';
import type { FalakFit } from '@/core/stage/world-fit';
import { settings } from '@/src/state/settings';
import { useTextScale } from '@/src/ui/display';
import { Gradient } from '@/src/ui/Gradient';
import { color, font, tabular } from '@/src/ui/theme';
import { StageText } from '../pieces';
import { FALAK_EDGE, FALAK_FADE } from '../skies';
import type { WorldProps } from '../worlds';
import { ArcMarks, PLACE_TICK } from './ArcMarks';
import { DialMarks } from './DialMarks';
import { DiveClip } from './DiveClip';
import { useShown } from './FalakHolder';
import { LABEL_SIZE } from './use-falak-home';

/** The Earth with the ring of the day round it, the Moon beside it, and the dive. */
export function FalakGround({ frame, model }: WorldProps) {
  const { width, height } = frame;
  const falak = useShown();
  const { render, fit, edgeFit, marks, edge, diving, view } = falak;
  const { picture, motion, playing } = diving;
  const holdStyle = useAnimatedStyle(() => ({ opacity: motion.hold.value }));
  return (
    <View style={styles.ground}>
      {!diving.landed && <Plate onFailed={model.falakFailed} />}
      {playing && <Clip uri={playing} />}
      {picture && (
        <Animated.View testID="home.falak.edge" style={[styles.box, frameOn(render, edgeFit), holdStyle]}>
          <Image
            key={picture.dive}
            source={picture.url}
            contentFit="fill"
            cachePolicy="disk"
            onLoad={diving.holdReady}
            onError={diving.holdReady}
            style={styles.fill}
          />
        </Animated.View>
      )}
      {marks && (
        <>
          <DialMarks
            width={width}
            height={height}
            unit={fit.scale}
            marks={marks}
            scrubbing={falak.dragging}
          />
          <Labels width={width} />
        </>
      )}
      {!falak.column && <Gradient spec={FALAK_FADE} pointerEvents="none" style={styles.fade} />}
      {edge && (
        <>
          <ArcMarks width={width} height={height} marks={edge} progress={view.progress} />
          {edge.city && <PlaceName {...edge.city} />}
        </>
      )}
    </View>
  );
}

const frameOn = ({ frame }: FalakRender, fit: FalakFit) => boxOnStage({ x: 0, y: 0, ...frame }, fit);

/** How far a dive without a clip goes into the Earth's picture. */
const ZOOM = 2.4;

function Plate({ onFailed }: { onFailed: () => void }) {
  const { render, fit, earth, turnUpright, moon, reducedMotion, diving, view, goal } = useShown();
  const { lat } = settings.use(({ location }) => location);
  const { zoom } = diving.motion;
  const box = frameOn(render, fit);
  // The dive goes into the place, and brings it to where it stands in the last picture.
  const place = hourMarks(render, fit, view.cityHourAngle, lat, undefined);
  const from = place.city ?? place.bead;
  const to = goal ?? from;
  const way = {
    x: to.x - from.x + (1 - ZOOM) * (from.x - box.left - box.width / 2),
    y: to.y - from.y + (1 - ZOOM) * (from.y - box.top - box.height / 2),
  };
  const plate = useAnimatedStyle(
    () => ({
      opacity: interpolate(zoom.value, [0.55, 1], [1, 0], 'clamp'),
      transform: [
        { translateX: way.x * zoom.value },
        { translateY: way.y * zoom.value },
        { scale: 1 + (ZOOM - 1) * zoom.value },
      ],
    }),
    [way.x, way.y],
  );
  const moonStyle = useAnimatedStyle(() => ({ opacity: interpolate(zoom.value, [0, 0.3], [1, 0], 'clamp') }));
  return (
    <View testID="home.falak.plate" style={styles.fill}>
      <Animated.View style={[styles.box, box, plate]}>
        <Image
          source={earth.url}
          contentFit="fill"
          cachePolicy="disk"
          transition={reducedMotion ? 0 : 400}
          onLoad={earth.loaded}
          onError={() => earth.failed() || turnUpright() || onFailed()}
          style={styles.fill}
        />
        {moon && (
          <Animated.View
            style={[styles.box, boxOnStage(moon, { scale: fit.scale, left: 0, top: 0 }), moonStyle]}
          >
            <Image
              source={falakMoonUrl(render, moon.index)}
              contentFit="fill"
              cachePolicy="disk"
              style={styles.fill}
            />
          </Animated.View>
        )}
      </Animated.View>
    </View>
  );
}

/** Begins where the dial stands, and ends where the last picture does. */
function Clip({ uri }: { uri: string }) {
  const { render, fit, edgeFit, diving } = useShown();
  const { clipIn, travel } = diving.motion;
  const [from, to] = [frameOn(render, fit), frameOn(render, edgeFit)];
  const way = {
    x: to.left + to.width / 2 - from.left - from.width / 2,
    y: to.top + to.height / 2 - from.top - from.height / 2,
    scale: from.width > 0 ? to.width / from.width : 1,
  };
  const clip = useAnimatedStyle(
    () => ({
      opacity: clipIn.value,
      transform: [
        { translateX: way.x * travel.value },
        { translateY: way.y * travel.value },
        { scale: 1 + (way.scale - 1) * travel.value },
      ],
    }),
    [way.x, way.y, way.scale],
  );
  return (
    <Animated.View aria-hidden style={[styles.box, from, clip]}>
      <DiveClip
        key={uri}
        uri={uri}
        motion={diving.motion}
        onLanded={diving.clipLanded}
        onInstead={diving.clipInstead}
      />
      {render.fit === 'cover' && <Gradient spec={FALAK_EDGE} style={styles.fill} />}
    </Animated.View>
  );
}

const LABEL_WIDTH = 120;
const SIDES = { right: LABEL_WIDTH, center: LABEL_WIDTH / 2, left: 0 } as const;

function useLabelSize() {
  const fontSize = useTextScale()(LABEL_SIZE);
  return { fontSize, lineHeight: Math.round(1.25 * fontSize) };
}

/** Free at the stage's edge. */
const EDGE = 6;
/** A letter or digit is so many type sizes wide. */
const LETTER = 0.54;

/** The prayers' names and times by their gems. */
function Labels({ width }: { width: number }) {
  const { marks } = useShown();
  const wanted = useLabelSize();
  const fitting = marks?.labels.map(({ x, align }, at) => {
    const room = { right: x, left: width - x, center: width }[align] - EDGE;
    return room / (LETTER * marks.gems[at].time.length);
  });
  const fontSize = Math.min(wanted.fontSize, ...(fitting ?? []));
  const size = { ...wanted, fontSize };
  return marks?.labels.map(({ x, y, align }, at) => {
    const { prayer, name, time, state } = marks.gems[at];
    const look = [
      size,
      styles.label,
      { textAlign: align, color: state === 'on' ? color.gold : color.cream2 } as const,
    ];
    return (
      <View key={prayer} style={[styles.labelBox, { left: x - SIDES[align], top: y - size.lineHeight }]}>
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

function PlaceName({ x, y }: { x: number; y: number }) {
  const size = useLabelSize();
  const [place] = settings.use(({ location }) => location.label).split(',');
  return (
    <StageText
      numberOfLines={1}
      maxFontSizeMultiplier={1}
      style={[
        size,
        styles.label,
        styles.place,
        { left: x - NAME_WIDTH / 2, top: y - PLACE_TICK - 4 - size.lineHeight },
      ]}
    >
      {place}
    </StageText>
  );
}

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill },
  ground: { ...StyleSheet.absoluteFill, overflow: 'hidden', backgroundColor: '#000' },
  box: { position: 'absolute' },
  fade: { position: 'absolute', left: 0, right: 0, bottom: 0, height: '34%' },
  labelBox: { position: 'absolute', width: LABEL_WIDTH },
  label: { fontFamily: font.textStrong },
  time: { ...tabular, fontFamily: font.numeral },
  place: { position: 'absolute', width: NAME_WIDTH, textAlign: 'center' },
});
