import { useEffect, useRef } from 'react';
import type { Clip as Type } from './clip.types';

// Not the library's own view, which throws an uncaught error when it is stopped early.
export const Clip = (({ uri, onBegin, onEnd, onError }) => {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    video.current?.play().catch((error) => onError(String(error)));
  }, [onError]);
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
