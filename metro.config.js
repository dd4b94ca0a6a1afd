const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// Arabic texts as they are: escaped, each letter takes six characters.
config.transformer.minifierConfig.output.ascii_only = false;
// The settings of a build are written into the code, so code kept from a build with others won't do.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify(settings.sort());

const unused = require.resolve('./tools/unused.cjs');
/** The files that are bundled instead of packages. */
const standIns = {
  // The router's own tabs and toolbars for Android, with an icon font of 1 MB. package.json excludes their native code.
  'expo-symbols': unused,
  '@expo/ui/jetpack-compose': unused,
  '@expo/ui/jetpack-compose/modifiers': unused,
  ...(process.env.STAND_IN_PHONE && require('./tests/phone/stand-ins')),
};
config.resolver.resolveRequest = (context, name, platform) =>
  standIns[name]
    ? { type: 'sourceFile', filePath: standIns[name] }
    : context.resolveRequest(context, name, platform);

module.exports = config;
