import type { FontFaces } from './font-faces.types';

const faces = new Map<string, FontFace>();
/** TypeScript's types lack `add` and `delete`. */
const drawable = () => document.fonts as unknown as Set<FontFace>;

// Not with Expo, which adds each font to one style sheet: the browser then reloads all fonts in it.
export const fontFaces = {
  register: async (family, address) => {
    const face = await new FontFace(family, `url(${address})`).load();
    drawable().add(face);
    faces.set(family, face);
  },
  isRegistered: (family) => faces.has(family),
  unregister: (family) => {
    const face = faces.get(family);
    if (face) drawable().delete(face);
    faces.delete(family);
  },
} satisfies FontFaces;
