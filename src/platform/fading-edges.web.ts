import type { ViewStyle } from 'react-native';
import { EDGE_FADE } from './fade-length';
import type { FadingEdges } from './fading-edges.types';

const mask = (image: string) => ({ maskImage: image }) as ViewStyle;
const MASKS = {
  top: mask(`linear-gradient(transparent, black ${EDGE_FADE}px)`),
  end: mask(`linear-gradient(to top, transparent, black ${EDGE_FADE}px)`),
  both: mask(`linear-gradient(transparent, black ${EDGE_FADE}px calc(100% - ${EDGE_FADE}px), transparent)`),
};

export const fadingEdgeProps = ((edges, style?) => ({ style: [style, MASKS[edges]] })) satisfies FadingEdges;
