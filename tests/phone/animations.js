const animations = require('../../node_modules/react-native-reanimated/src/index');
const still = require('../../node_modules/react-native-reanimated/mock');

module.exports = { ...animations, ...still, default: still.default };
