// A proof sheet: the picture beside the phone's upright crop of it, with the stage scrim and white words.
const SCRIM = [
  [0, 0.66],
  [0.24, 0.12],
  [0.5, 0.16],
  [0.78, 0.74],
  [1, 0.94],
];

function phone(ctx, picture, left, height, anchor) {
  const width = (height * 390) / 844,
    full = (height * 16) / 9;
  ctx.save();
  ctx.beginPath();
  ctx.rect(left, 0, width, height);
  ctx.clip();
  ctx.drawImage(picture, left - (full - width) * anchor, 0, full, height);
  const scrim = ctx.createLinearGradient(0, 0, 0, height);
  for (const [at, alpha] of SCRIM) scrim.addColorStop(at, `rgba(4,14,22,${alpha})`);
  ctx.fillStyle = scrim;
  ctx.fillRect(left, 0, width, height);
  const u = height / 844,
    middle = left + width / 2;
  ctx.textAlign = 'center';
  ctx.fillStyle = '#fbf6ea';
  for (const [text, size, y, gap] of [
    ['Your masjid ›', 23, 200, 0],
    ['NEXT', 11, 290, 4.6],
    ['MAGHRIB', 40, 345, 13],
    ['7:42   ·   7:50', 30, 410, 0],
    ['Begins in 24 min', 19, 460, 0],
    ['FAJR   DHUHR   ASR   ISHA', 12, 740, 2],
  ]) {
    ctx.font = `${size * u}px serif`;
    ctx.letterSpacing = `${gap * u}px`;
    ctx.fillText(text, middle, y * u);
  }
  ctx.restore();
  return left + width;
}

export async function proof(picture) {
  const height = 540,
    sheet = new OffscreenCanvas(960 + 2 * 250 + 12, height),
    ctx = sheet.getContext('2d');
  ctx.imageSmoothingQuality = 'high';
  ctx.drawImage(picture, 0, 0, 960, height);
  const next = phone(ctx, picture, 966, height, 0.62);
  phone(ctx, picture, next + 6, height, 0.5);
  return sheet.convertToBlob({ type: 'image/png' });
}
