const { withProjectBuildGradle } = require('expo/config-plugins');

// The build script of onnxruntime-react-native compares versions by a class that Gradle 9 no longer has.
const versionNumber = 'ext.VersionNumber = [parse: { String text -> text.tokenize(".")[1].toInteger() }]';

module.exports = (config) =>
  withProjectBuildGradle(config, (changed) => {
    const gradle = changed.modResults;
    if (!gradle.contents.includes(versionNumber)) gradle.contents += `\n${versionNumber}\n`;
    return changed;
  });
