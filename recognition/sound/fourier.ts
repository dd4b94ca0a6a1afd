/** The power of each frequency in `length` real samples, twice a power of four, up to half the sampling rate. */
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

  /**
   * Joins four numbers at a time, in two steps, and keeps them in local variables meanwhile: a phone's script engine
   * spends most time on arrays.
   */
  function transform(re: Float64Array, im: Float64Array) {
    const end = half; // a local constant is faster there
    for (let size = 4; size <= end; size *= 4) {
      const quarter = size / 4;
      const turn = length / size;
      for (let k = 0; k < quarter; k++) {
        const c1 = cos[2 * k * turn];
        const s1 = sin[2 * k * turn];
        const c2 = cos[k * turn];
        const s2 = sin[k * turn];
        const c3 = cos[(k + quarter) * turn];
        const s3 = sin[(k + quarter) * turn];
        for (let a = k; a < end; a += size) {
          const b = a + quarter;
          const c = b + quarter;
          const d = c + quarter;
          // a with b, and c with d
          let r = re[b];
          let i = im[b];
          let turnedR = r * c1 - i * s1;
          let turnedI = r * s1 + i * c1;
          r = re[a];
          i = im[a];
          const aRe = r + turnedR;
          const aIm = i + turnedI;
          const bRe = r - turnedR;
          const bIm = i - turnedI;
          r = re[d];
          i = im[d];
          turnedR = r * c1 - i * s1;
          turnedI = r * s1 + i * c1;
          r = re[c];
          i = im[c];
          const cRe = r + turnedR;
          const cIm = i + turnedI;
          const dRe = r - turnedR;
          const dIm = i - turnedI;
          // a with c, and b with d
          turnedR = cRe * c2 - cIm * s2;
          turnedI = cRe * s2 + cIm * c2;
          re[a] = aRe + turnedR;
          im[a] = aIm + turnedI;
          re[c] = aRe - turnedR;
          im[c] = aIm - turnedI;
          turnedR = dRe * c3 - dIm * s3;
          turnedI = dRe * s3 + dIm * c3;
          re[b] = bRe + turnedR;
          im[b] = bIm + turnedI;
          re[d] = bRe - turnedR;
          im[d] = bIm - turnedI;
        }
      }
    }
  }

  /** The result is valid until the next call. */
  return (samples: Float64Array): Float64Array => {
    for (let i = 0; i < half; i++) {
      const place = mirrored[i];
      real[place] = samples[2 * i];
      imaginary[place] = samples[2 * i + 1];
    }
    transform(real, imaginary);
    for (let k = 0; k < half; k++) {
      const other = (half - k) % half;
      const re = real[k];
      const im = imaginary[k];
      const otherRe = real[other];
      const otherIm = imaginary[other];
      const c = cos[k];
      const s = sin[k];
      // What the even and the odd samples add to this frequency.
      const evenReal = (re + otherRe) / 2;
      const evenImaginary = (im - otherIm) / 2;
      const oddReal = (im + otherIm) / 2;
      const oddImaginary = (otherRe - re) / 2;
      const r = evenReal + oddReal * c - oddImaginary * s;
      const m = evenImaginary + oddReal * s + oddImaginary * c;
      power[k] = r * r + m * m;
    }
    return power;
  };
}
