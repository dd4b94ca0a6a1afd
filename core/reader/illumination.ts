// The border of stars around the two pages with which the mushaf opens.

/** The width of the border. Adjusted a little so that whole stars fill it. */
const TILE = 18;
const POINTS = 8;
/** Two squares laid across each other have their inner corners here. */
const INNER = Math.cos(Math.PI / 4) / Math.cos(Math.PI / 8);

type Illumination = { tile: { width: number; height: number }; stars: string };

export function illumination(width: number, height: number, size = TILE): Illumination {
  const columns = Math.max(2, Math.round(width / size));
  const rows = Math.max(2, Math.round(height / size));
  const tile = { width: width / columns, height: height / rows };
  const radius = 0.46 * Math.min(tile.width, tile.height);
  const stars: string[] = [];
  for (let row = 0; row < rows; row++)
    for (let column = 0; column < columns; column++) {
      const onEdge = row === 0 || row === rows - 1 || column === 0 || column === columns - 1;
      if (onEdge) stars.push(star((column + 0.5) * tile.width, (row + 0.5) * tile.height, radius));
    }
  return { tile, stars: stars.join('') };
}

function star(x: number, y: number, radius: number): string {
  const corners = Array.from({ length: 2 * POINTS }, (_, at) => {
    const reach = at % 2 ? radius * INNER : radius;
    const angle = (at * Math.PI) / POINTS;
    return `${(x + reach * Math.cos(angle)).toFixed(1)} ${(y + reach * Math.sin(angle)).toFixed(1)}`;
  });
  const eye = 0.28 * radius;
  const half = `a${eye} ${eye} 0 1 0 `;
  return `M${corners.join('L')}ZM${x - eye} ${y}${half}${2 * eye} 0${half}${-2 * eye} 0Z`;
}
