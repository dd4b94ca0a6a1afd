// The animations' libraries without a thread of their own: values are there at once. On a phone their functions may
// be called from that thread, which phone.ts looks after.
const reanimated = require('../../node_modules/react-native-reanimated/src/index');
const still = require('../../node_modules/react-native-reanimated/mock');

module.exports = { ...reanimated, ...still, default: still.default };
const worklets = require('react-native-worklets');
for (const each of [...Object.values(module.exports), ...Object.values(worklets)])
  if (typeof each === 'function') each.__workletHash ??= 1;
