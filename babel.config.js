const { join } = require('node:path');

module.exports = (api) => {
  const web = api.caller((caller) => caller?.platform === 'web');
  if (!web) return { presets: ['babel-preset-expo'] };
  return {
    presets: [['babel-preset-expo', { worklets: false, reanimated: false }]],
    plugins: [
      screensComeLater,
      // Moving code to the animation thread needs a second copy of it as text. A browser has no such thread.
      ['react-native-worklets/plugin', { omitNativeOnlyData: true }],
    ],
  };
};

const ROUTES = join(__dirname, 'app/');
const AT_ONCE = /_layout|\(tabs\)\/index|first-run/;

/** In the browser the first script holds the home alone: the screen of any other address loads when it is opened. */
function screensComeLater({ template }) {
  const route = template.statements(`
    import { lazyComponent } from '@/src/platform/lazy-component';
    export default lazyComponent(() => import(FILE).then((file) => file.SCREEN));
  `);
  return {
    visitor: {
      ExportNamedDeclaration(path, { filename = '' }) {
        const { source, specifiers } = path.node;
        if (!source || !filename.startsWith(ROUTES) || AT_ONCE.test(filename)) return;
        path.replaceWithMultiple(route({ FILE: source, SCREEN: specifiers[0].local }));
      },
    },
  };
}
