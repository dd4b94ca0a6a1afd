/** Loads a TypeScript file of services/. Call `makeReady()` first, which installs the packages. */
export async function load(file) {
  const { require } = await import('tsx/cjs/api');
  return require(`../services/${file}`, import.meta.url);
}
