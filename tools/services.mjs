/** Loads a TypeScript file of services/. Only once `makeReady()` has installed the packages. */
export async function load(file) {
  const { require } = await import('tsx/cjs/api');
  return require(`../services/${file}`, import.meta.url);
}
