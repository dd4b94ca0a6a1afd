import type { ViewStyle } from 'react-native';
import { FADE } from './fade-length';
import type { FadingEdges } from './fading-edges.types';

const mask = (image: string) => ({ maskImage: image }) as ViewStyle;
const MASKS = {
  top: mask(`linear-gradient(transparent, black ${FADE}px)`),
  end: mask(`linear-gradient(to top, transparent, black ${FADE}px)`),
  both: mask(`linear-gradient(transparent, black ${FADE}px calc(100% - ${FADE}px), transparent)`),
};

export const fadingEdges = ((edges, style?) => ({ style: [style, MASKS[edges]] })) satisfies FadingEdges;
