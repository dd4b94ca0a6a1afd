import type { BackgroundImageValue, ViewStyle } from 'react-native';
import type { BackgroundImage } from './background-image.types';

// The browser needs the gradients as CSS text.
export const backgroundImage = ((images) =>
  ({ backgroundImage: images.map(cssText).join(', ') }) as ViewStyle) satisfies BackgroundImage;

function cssText(image: BackgroundImageValue) {
  const stops = image.colorStops
    .map(({ color, positions = [] }) => [color, ...positions].join(' '))
    .join(', ');
  return `${image.type}(${shape(image)}, ${stops})`;
}

function shape(image: BackgroundImageValue) {
  if (image.type === 'linear-gradient') return image.direction;
  const { size, position } = image;
  const radii = typeof size === 'string' ? size : `${size.x} ${size.y}`;
  const place = Object.entries(position).flat().join(' ');
  return `${image.shape} ${radii} at ${place}`;
}
