import type { BackgroundImage } from './background-image.types';

export const backgroundImage = ((images) => ({
  experimental_backgroundImage: images,
})) satisfies BackgroundImage;
