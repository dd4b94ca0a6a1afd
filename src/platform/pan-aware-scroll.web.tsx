import { useLayoutEffect, useRef } from 'react';
import type { PanAwareScroll as Type } from './pan-aware-scroll.types';

// A browser decides by `touch-action`, when the finger touches down, which drags scroll. It never waits for a gesture.
export const PanAwareScroll = (({ dragsPastEnd, children }) => {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const list = box.current?.firstElementChild as HTMLElement;
    const share = () => {
      list.style.touchAction = ways(list, dragsPastEnd);
    };
    share();
    list.addEventListener('scroll', share, { passive: true });
    return () => list.removeEventListener('scroll', share);
  });
  return (
    <div ref={box} style={{ display: 'contents' }}>
      {children}
    </div>
  );
}) satisfies Type;

/** `pan-down` lets the browser scroll only towards the end, `pan-up` only towards the top. */
function ways(list: HTMLElement, gives?: 'top' | 'end') {
  const left = list.scrollHeight - list.clientHeight - list.scrollTop;
  if (getComputedStyle(list).overflowY === 'hidden') return 'none';
  if (gives === 'top' && list.scrollTop <= 1) return 'pan-down';
  if (gives === 'end' && left <= 1) return 'pan-up';
  return 'pan-y';
}
