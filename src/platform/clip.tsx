import { useEventListener } from 'expo';
import { useVideoPlayer, VideoView } from 'expo-video';
import { StyleSheet } from 'react-native';
import type { Clip as Type } from './clip.types';

export const Clip = (({ uri, onBegin, onEnd, onError }) => {
  const player = useVideoPlayer(uri, (made) => {
    made.muted = true;
    made.audioMixingMode = 'mixWithOthers';
    made.play();
  });
  useEventListener(player, 'playToEnd', onEnd);
  useEventListener(player, 'statusChange', ({ status, error }) => {
    if (status === 'error') onError(error?.message ?? 'error');
  });
  return (
    <VideoView
      player={player}
      nativeControls={false}
      contentFit="fill"
      surfaceType="textureView" // the only type that can fade
      onFirstFrameRender={() => onBegin(player.duration || null)}
      style={StyleSheet.absoluteFill}
    />
  );
}) satisfies Type;
