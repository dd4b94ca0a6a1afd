import type { FontFaces } from './font-faces.types';

const faces = new Map<string, FontFace>();
/** The types of TypeScript know it as a list only. */
const drawable = () => document.fonts as unknown as Set<FontFace>;

// Expo adds each font to one style sheet, and the browser then loads all fonts of that sheet anew.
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
