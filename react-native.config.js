// The listening model's runtime is linked by name: it doesn't ask for that itself.
module.exports = { dependencies: { 'onnxruntime-react-native': { platforms: { android: {} } } } };
