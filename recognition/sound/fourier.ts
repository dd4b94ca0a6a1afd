/** The power of each frequency in `length` real samples, a power of two, up to half the sampling rate. */
export function powerSpectrum(length: number) {
  // Two real samples make one complex number, so the transform is only half as long.
  const half = length / 2;
  const cos = Float64Array.from({ length: half }, (_, i) => Math.cos((2 * Math.PI * i) / length));
  const sin = Float64Array.from({ length: half }, (_, i) => -Math.sin((2 * Math.PI * i) / length));
  const bits = Math.log2(half);
  const mirrored = Int32Array.from({ length: half }, (_, i) => {
    let turned = 0;
    for (let bit = 0; bit < bits; bit++) if (i & (1 << bit)) turned |= 1 << (bits - 1 - bit);
    return turned;
  });
  const real = new Float64Array(half);
  const imaginary = new Float64Array(half);
  const power = new Float64Array(half);

  /** Keeps what it reads in local variables: a phone's script engine spends most time on arrays. */
  function transform(re: Float64Array, im: Float64Array) {
    for (let size = 2; size <= half; size *= 2) {
      const middle = size / 2;
      for (let k = 0; k < middle; k++) {
        const c = cos[(k * length) / size];
        const s = sin[(k * length) / size];
        for (let upper = k; upper < half; upper += size) {
          const lower = upper + middle;
          const lowerRe = re[lower];
          const lowerIm = im[lower];
          const upperRe = re[upper];
          const upperIm = im[upper];
          const r = lowerRe * c - lowerIm * s;
          const m = lowerRe * s + lowerIm * c;
          re[lower] = upperRe - r;
          im[lower] = upperIm - m;
          re[upper] = upperRe + r;
          im[upper] = upperIm + m;
        }
      }
    }
  }

  /** The result is valid until the next call. */
  return (samples: Float64Array): Float64Array => {
    for (let i = 0; i < half; i++) {
      real[mirrored[i]] = samples[2 * i];
      imaginary[mirrored[i]] = samples[2 * i + 1];
    }
    transform(real, imaginary);
    for (let k = 0; k < half; k++) {
      const other = (half - k) % half;
      // What the even and the odd samples add to this frequency.
      const evenReal = (real[k] + real[other]) / 2;
      const evenImaginary = (imaginary[k] - imaginary[other]) / 2;
      const oddReal = (imaginary[k] + imaginary[other]) / 2;
      const oddImaginary = (real[other] - real[k]) / 2;
      const r = evenReal + oddReal * cos[k] - oddImaginary * sin[k];
      const m = evenImaginary + oddReal * sin[k] + oddImaginary * cos[k];
      power[k] = r * r + m * m;
    }
    return power;
  };
}
