import { FBANK_BINS, SAMPLE_RATE } from '../config';

const LOWEST_HZ = 20;
const HIGHEST_HZ = 7600;

const mel = (hz: number) => 1127 * Math.log(1 + hz / 700);

/** One triangular band: its first frequency bin, and the weights from there on. */
type MelBand = { readonly first: number; readonly weights: Float64Array };

/** The 80 bands over a transform of this length, equally wide to the ear. */
export function melBands(transform: number): MelBand[] {
  const binHz = SAMPLE_RATE / transform;
  const bins = Array.from({ length: transform / 2 }, (_, bin) => mel(bin * binHz));
  const step = (mel(HIGHEST_HZ) - mel(LOWEST_HZ)) / (FBANK_BINS + 1);
  const point = (i: number) => mel(LOWEST_HZ) + i * step;

  return Array.from({ length: FBANK_BINS }, (_, band) => {
    const [left, centre, right] = [point(band), point(band + 1), point(band + 2)];
    const first = bins.findIndex((at) => at > left && at < right);
    if (first < 0) return { first: 0, weights: new Float64Array() };
    const inside = bins.filter((at) => at > left && at < right);
    const weight = (at: number) =>
      at < centre ? (at - left) / (centre - left) : (right - at) / (right - centre);
    return { first, weights: Float64Array.from(inside, weight) };
  });
}
