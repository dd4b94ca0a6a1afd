const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// Arabic texts as they are: escaped, each letter takes six characters.
config.transformer.minifierConfig.output.ascii_only = false;
// The settings of a build are written into the code, so code kept from a build with others won't do.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify(settings.sort());
if (process.env.STAND_IN_PHONE) require('./tests/phone/metro')(config);
module.exports = config;
