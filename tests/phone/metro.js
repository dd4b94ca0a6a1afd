const { join } = require('node:path');

/** Builds the phone's app for tests/phone/phone.ts, which has no second thread for animations. */
module.exports = (config) => {
  const standIns = {
    'react-native-worklets': join(__dirname, '../../node_modules/react-native-worklets/lib/module/mock.js'),
    'react-native-reanimated': join(__dirname, 'animations.js'),
  };
  config.resolver.resolveRequest = (context, name, platform) =>
    standIns[name]
      ? { type: 'sourceFile', filePath: standIns[name] }
      : context.resolveRequest(context, name, platform);
};
