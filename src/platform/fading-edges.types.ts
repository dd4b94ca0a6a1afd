import type { ScrollViewProps } from 'react-native';

/** Props of a list that fades out where its frame cuts it off, over whatever lies behind it. */
export type FadingEdges = (
  edges: 'top' | 'end' | 'both',
  style?: ScrollViewProps['style'],
) => Pick<ScrollViewProps, 'fadingEdgeLength' | 'style'>;
