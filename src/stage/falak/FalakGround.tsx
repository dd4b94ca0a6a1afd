import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';
import Animated, { interpolate, useAnimatedStyle } from 'react-native-reanimated';
import { boxOnStage, hourMarks } from '@/core/stage/falak/marks';
import { type FalakRender, falakMoonUrl } from '@/core/stage/falak/render';
import type { FalakFit } from '@/core/stage/world-fit';
import { settings } from '@/src/state/settings';
import { Gradient } from '@/src/ui/Gradient';
import { FALAK_EDGE, FALAK_FADE } from '../skies';
import type { WorldProps } from '../worlds';
import { ArcMarks } from './ArcMarks';
import { DialMarks } from './DialMarks';
import { DiveClip } from './DiveClip';
import { useFalak } from './FalakProvider';
import { PlaceName, PrayerLabels } from './labels';

/** Draws the Earth in the ring of the day with the Moon beside it, and the dives into a region. */
export function FalakGround({ frame, model }: WorldProps) {
  const { width, height } = frame;
  const falak = useFalak();
  const { render, fit, edgeFit, marks, edge, diving, view } = falak;
  const { holdPicture, motion, clipUri } = diving;
  const holdStyle = useAnimatedStyle(() => ({ opacity: motion.hold.value }));
  return (
    <View style={styles.ground}>
      {!diving.landed && <EarthPicture onFailed={model.falakFailed} />}
      {clipUri && <ClipPicture uri={clipUri} />}
      {holdPicture && (
        <Animated.View testID="home.falak.edge" style={[styles.box, pictureBox(render, edgeFit), holdStyle]}>
          <Image
            key={holdPicture.dive}
            source={holdPicture.url}
            contentFit="fill"
            cachePolicy="disk"
            onLoad={diving.onHoldReady}
            onError={diving.onHoldReady}
            style={styles.fill}
          />
        </Animated.View>
      )}
      {marks && (
        <>
          <DialMarks
            width={width}
            height={height}
            scale={fit.scale}
            marks={marks}
            isDragged={falak.isDragged}
          />
          <PrayerLabels stageWidth={width} />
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

const pictureBox = ({ frame }: FalakRender, fit: FalakFit) => boxOnStage({ x: 0, y: 0, ...frame }, fit);

/** How much a dive without a clip enlarges the Earth's picture. */
const ZOOM = 2.4;

/** The Earth and the Moon. `onFailed` is called if no picture of the Earth can be shown. */
function EarthPicture({ onFailed }: { onFailed: () => void }) {
  const { render, fit, earth, fallBackToUpright, moon, reducedMotion, diving, view, goal } = useFalak();
  const { lat } = settings.use(({ location }) => location);
  const { zoom } = diving.motion;
  const box = pictureBox(render, fit);
  // The zoom goes into the user's place, and moves it to where it stands in the picture that the dive ends on.
  const place = hourMarks(render, fit, view.cityHourAngle, lat, undefined);
  const from = place.city ?? place.bead;
  const to = goal ?? from;
  const path = {
    x: to.x - from.x + (1 - ZOOM) * (from.x - box.left - box.width / 2),
    y: to.y - from.y + (1 - ZOOM) * (from.y - box.top - box.height / 2),
  };
  const earthStyle = useAnimatedStyle(
    () => ({
      opacity: interpolate(zoom.value, [0.55, 1], [1, 0], 'clamp'),
      transform: [
        { translateX: path.x * zoom.value },
        { translateY: path.y * zoom.value },
        { scale: 1 + (ZOOM - 1) * zoom.value },
      ],
    }),
    [path.x, path.y],
  );
  const moonStyle = useAnimatedStyle(() => ({ opacity: interpolate(zoom.value, [0, 0.3], [1, 0], 'clamp') }));
  return (
    <View testID="home.falak.plate" style={styles.fill}>
      <Animated.View style={[styles.box, box, earthStyle]}>
        <Image
          source={earth.url}
          contentFit="fill"
          cachePolicy="disk"
          transition={reducedMotion ? 0 : 400}
          onLoad={earth.onLoad}
          onError={() => earth.fallBackToLast() || fallBackToUpright() || onFailed()}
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
              style={[styles.fill, moon.isDim && styles.dim]}
            />
          </Animated.View>
        )}
      </Animated.View>
    </View>
  );
}

/** Moves the dive's clip from the dial's place to that of the picture that it ends on. */
function ClipPicture({ uri }: { uri: string }) {
  const { render, fit, edgeFit, diving } = useFalak();
  const { clipIn, travel } = diving.motion;
  const [from, to] = [pictureBox(render, fit), pictureBox(render, edgeFit)];
  const path = {
    x: to.left + to.width / 2 - from.left - from.width / 2,
    y: to.top + to.height / 2 - from.top - from.height / 2,
    scale: from.width > 0 ? to.width / from.width : 1,
  };
  const clipStyle = useAnimatedStyle(
    () => ({
      opacity: clipIn.value,
      transform: [
        { translateX: path.x * travel.value },
        { translateY: path.y * travel.value },
        { scale: 1 + (path.scale - 1) * travel.value },
      ],
    }),
    [path.x, path.y, path.scale],
  );
  return (
    <Animated.View aria-hidden style={[styles.box, from, clipStyle]}>
      <DiveClip
        key={uri}
        uri={uri}
        motion={diving.motion}
        onLanded={diving.onClipLanded}
        onFailed={diving.onClipFailed}
      />
      {render.fit === 'cover' && <Gradient spec={FALAK_EDGE} style={styles.fill} />}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill },
  ground: { ...StyleSheet.absoluteFill, overflow: 'hidden', backgroundColor: '#000' },
  box: { position: 'absolute' },
  /** Behind a prayer's name or time, so that they can be read. */
  dim: { opacity: 0.4 },
  fade: { position: 'absolute', left: 0, right: 0, bottom: 0, height: '34%' },
});
