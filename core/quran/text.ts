import { Subscribers } from '@/core/subscribers';

// The texts of the Quran, one table for each layer: a script, a translation, a transliteration, the tajweed marks. Call
// `ensure` before you show one: once it is loaded, `ayah` and `surah` return its text at once.

export type TextLayerFile = {
  id: string;
  sha256: string;
  /** For each surah, in order, one text an ayah. */
  surahs: readonly (readonly string[])[];
  /** The words of a layer that colours tajweed glyph by glyph, and how its glyphs are cut into colours. */
  words?: readonly string[];
  parts?: GlyphParts;
};

type GlyphParts = Readonly<Record<string, { cuts: readonly number[][]; dots: readonly number[][] }>>;

/**
 * Calls `answer` once: with the layer, or with null if it can't be loaded. For layers that come with the app, it calls
 * `answer` before it returns.
 */
export type LayerLoader = (id: string, answer: (layer: TextLayerFile | null) => void) => void;

type Done = (loaded: boolean) => void;

export class QuranText {
  private readonly loaded = new Map<string, TextLayerFile>();
  private readonly waiting = new Map<string, Done[]>();
  private readonly subscribers = new Subscribers();

  constructor(private readonly loader: LayerLoader) {}

  has = (id: string): boolean => this.loaded.has(id);

  /** "" if there is no such ayah, or the layer isn't loaded. */
  ayah = (id: string, surah: number, ayah: number): string => this.surah(id, surah)[ayah - 1] ?? '';

  surah = (id: string, surah: number): readonly string[] => this.loaded.get(id)?.surahs[surah - 1] ?? [];

  table = (id: string): readonly string[] => this.loaded.get(id)?.words ?? [];

  glyphParts = (id: string): GlyphParts => this.loaded.get(id)?.parts ?? {};

  /** Loads the missing ones of these layers, then calls `done` once with whether all are loaded. */
  ensure = (ids: readonly string[], done: Done = () => {}): void => {
    const missing = ids.filter((id) => !this.has(id));
    let left = missing.length;
    let all = true;
    if (left === 0) done(true);
    for (const id of missing)
      this.load(id, (loaded) => {
        all &&= loaded;
        left -= 1;
        if (left === 0) done(all);
      });
  };

  /** Calls `notify` whenever a layer has loaded. */
  subscribe = this.subscribers.add;

  load(id: string, done: Done): void {
    const others = this.waiting.get(id);
    if (others) {
      others.push(done);
      return;
    }
    this.waiting.set(id, [done]);
    this.loader(id, (layer) => {
      const fits = layer?.id === id && layer.surahs.length === 114;
      if (fits) this.loaded.set(id, layer);
      const waiters = this.waiting.get(id) ?? [];
      this.waiting.delete(id);
      for (const waiter of waiters) waiter(this.has(id));
      if (fits) this.subscribers.notify();
    });
  }
}
