/** A forward transform of a fixed length, a power of two, in place. */
export function fourier(length: number) {
  const half = length / 2;
  const cos = Float64Array.from({ length: half }, (_, i) => Math.cos((2 * Math.PI * i) / length));
  const sin = Float64Array.from({ length: half }, (_, i) => -Math.sin((2 * Math.PI * i) / length));
  const bits = Math.log2(length);
  const mirrored = Int32Array.from({ length }, (_, i) => {
    let turned = 0;
    for (let bit = 0; bit < bits; bit++) if (i & (1 << bit)) turned |= 1 << (bits - 1 - bit);
    return turned;
  });

  return (real: Float64Array, imaginary: Float64Array) => {
    for (let i = 0; i < length; i++) {
      const j = mirrored[i];
      if (j <= i) continue;
      const [r, m] = [real[i], imaginary[i]];
      real[i] = real[j];
      imaginary[i] = imaginary[j];
      real[j] = r;
      imaginary[j] = m;
    }
    for (let size = 2; size <= length; size *= 2) {
      const middle = size / 2;
      const stride = length / size;
      for (let start = 0; start < length; start += size) {
        for (let k = 0; k < middle; k++) {
          const upper = start + k;
          const lower = upper + middle;
          const [c, s] = [cos[k * stride], sin[k * stride]];
          const r = real[lower] * c - imaginary[lower] * s;
          const m = real[lower] * s + imaginary[lower] * c;
          real[lower] = real[upper] - r;
          imaginary[lower] = imaginary[upper] - m;
          real[upper] += r;
          imaginary[upper] += m;
        }
      }
    }
  };
}
