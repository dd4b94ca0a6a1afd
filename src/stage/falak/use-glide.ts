import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { falakGlideAngle } from '@/core/stage/falak/dial';

const GLIDE_MS = 450;

/** Lets the bead glide from one hour to another, a little beyond it and back. `angle` is null while it rests. */
export function useGlide() {
  const [angle, setAngle] = useState<number | null>(null);
  const frame = useRef(0);
  const stop = useCallback(() => {
    cancelAnimationFrame(frame.current);
    setAngle(null);
  }, []);
  const glide = useCallback((from: number, to: number) => {
    cancelAnimationFrame(frame.current);
    const began = Date.now();
    const step = () => {
      const left = Math.min(1, (Date.now() - began) / GLIDE_MS) - 1;
      if (left === 0) return setAngle(null);
      setAngle(falakGlideAngle(from, to, 1 + 2.4 * left ** 3 + 1.4 * left ** 2));
      frame.current = requestAnimationFrame(step);
    };
    step();
  }, []);
  useEffect(() => () => cancelAnimationFrame(frame.current), []);
  return useMemo(() => ({ angle, glide, stop }), [angle, glide, stop]);
}
