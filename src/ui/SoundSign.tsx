import Svg, { G, Path } from 'react-native-svg';
import { color } from './theme';

/** How the app calls to a prayer. */
export type SoundKind = 'adhan' | 'vibrate' | 'silent' | 'off';

export const SIGN_INK: Record<SoundKind, string> = {
  adhan: color.gold,
  vibrate: color.aqua,
  silent: color.silentRose,
  off: color.cream3,
};

const SPEAKER =
  'M3.25 10.25A1.25 1.25 0 0 1 4.5 9L6.75 9L10.1 6.15A1 1 0 0 1 11.75 6.91L11.75 17.09A1 1 0 0 1 10.1 17.85L6.75 15L4.5 15A1.25 1.25 0 0 1 3.25 13.75z';
const WAVES = 'M15.25 8.75a4.6 4.6 0 0 1 0 6.5M18.1 5.9a8.6 8.6 0 0 1 0 12.2';
const STRUCK = 'M4 4L20 20';
const BUZZING =
  'M10 4h4a2 2 0 0 1 2 2v12a2 2 0 0 1-2 2h-4a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2zM5.25 8.5v7M2.5 10.5v3M18.75 8.5v7M21.5 10.5v3';

type Props = {
  sound: SoundKind;
  size?: number;
  /** Replaces the kind's own colour. */
  ink?: string;
  /** Adds a dark rim, for icons over pictures. */
  edge?: boolean;
  testID?: string;
};

/** An icon for how a prayer is called: a speaker for the adhan, a buzzing phone, or a struck-out speaker. */
export const SoundSign = ({ sound, size = 20, ink = SIGN_INK[sound], edge, testID }: Props) => (
  <Svg
    width={size}
    height={size}
    viewBox="0 0 24 24"
    fill="none"
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden
    testID={testID}
  >
    {edge && (
      <G testID="sound-sign.edge" stroke="#000" strokeOpacity={0.55} strokeWidth={4} y={0.4}>
        <Lines sound={sound} />
      </G>
    )}
    <G stroke={ink} strokeWidth={1.7}>
      <Lines sound={sound} />
    </G>
  </Svg>
);

function Lines({ sound }: { sound: SoundKind }) {
  if (sound === 'vibrate') return <Path d={BUZZING} />;
  if (sound === 'adhan') return <Path d={SPEAKER + WAVES} />;
  return (
    <>
      <Path d={SPEAKER + STRUCK} />
      <Path d={WAVES} opacity={0.55} />
    </>
  );
}
