const { withAppBuildGradle } = require('expo/config-plugins');

// Replaces the command that bundles the app's scripts by one that also writes the licence texts of all packages in the app.
const bundler = `react {
  cliFile = new File(rootDir.parentFile, 'tools/bundle.mjs')
}`;

module.exports = (config) =>
  withAppBuildGradle(config, (changed) => {
    const gradle = changed.modResults;
    if (!gradle.contents.includes(bundler)) gradle.contents += `\n${bundler}\n`;
    return changed;
  });
