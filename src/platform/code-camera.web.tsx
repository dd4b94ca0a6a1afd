import type { CodeCamera as Type } from './code-camera.types';

/** Few browsers read codes by themselves. There a TV's link is opened instead. */
export const CodeCamera = (() => null) satisfies Type;
