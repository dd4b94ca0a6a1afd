import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { ayahFit } from '@/core/stage/world-fit';
import { useFontScale } from '@/src/platform/font-scale';
import { useTextScale } from '@/src/ui/display';
import type { WorldFrame } from './world-frame';

/**
 * Shrinks a world's words until they fit into `room`, and starts again for other words, another stage or text size.
 * Give `key` to the measured view: one that is as high as before wouldn't report its height again.
 */
export function useShrinkToFit({ width, height }: WorldFrame, words: string, room: number) {
  const key = [width, height, room, words, useFontScale(), useTextScale()(100)].join('|');
  const [found, setFound] = useState({ key, factor: 1 });
  const factor = found.key === key ? found.factor : 1;
  const fit = ({ nativeEvent }: LayoutChangeEvent) => {
    const next = ayahFit(factor, nativeEvent.layout.height, room);
    if (next !== factor) setFound({ key, factor: next });
  };
  return { factor, fit, key };
}
