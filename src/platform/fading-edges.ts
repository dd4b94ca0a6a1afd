import { EDGE_FADE } from './fade-length';
import type { FadingEdges } from './fading-edges.types';

export const fadingEdgeProps = ((edges, style?) => ({
  fadingEdgeLength: { start: edges === 'end' ? 0 : EDGE_FADE, end: edges === 'top' ? 0 : EDGE_FADE },
  style,
})) satisfies FadingEdges;
