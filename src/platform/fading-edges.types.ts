import type { ScrollViewProps } from 'react-native';

/** Props that fade out a list at its edges, over any background. */
export type FadingEdges = (
  edges: 'top' | 'end' | 'both',
  style?: ScrollViewProps['style'],
) => Pick<ScrollViewProps, 'fadingEdgeLength' | 'style'>;
