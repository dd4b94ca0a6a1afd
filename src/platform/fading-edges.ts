import { FADE } from './fade-length';
import type { FadingEdges } from './fading-edges.types';

export const fadingEdges = ((edges, style?) => ({
  fadingEdgeLength: { start: edges === 'end' ? 0 : FADE, end: edges === 'top' ? 0 : FADE },
  style,
})) satisfies FadingEdges;
