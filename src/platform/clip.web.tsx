import { useEffect, useRef } from 'react';
import type { Clip as Type } from './clip.types';

// The library's own view leaves a player that is stopped early with an error that nobody hears.
export const Clip = (({ uri, onBegin, onEnd, onError }) => {
  const video = useRef<HTMLVideoElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each film starts once
  useEffect(() => {
    video.current?.play().catch((error) => onError(String(error)));
  }, [uri]);
  return (
    <video
      ref={video}
      src={uri}
      muted
      playsInline
      onPlaying={({ currentTarget }) => onBegin(currentTarget.duration || null)}
      onEnded={onEnd}
      onError={() => onError('load')}
      style={{ position: 'absolute', width: '100%', height: '100%', objectFit: 'fill' }}
    />
  );
}) satisfies Type;
