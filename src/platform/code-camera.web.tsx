import type { CodeCamera as Type } from './code-camera.types';

/** Few browsers can read QR codes. There the user opens the TV's link instead. */
export const CodeCamera = (() => null) satisfies Type;
