const { withProjectBuildGradle } = require('expo/config-plugins');

// The build script of onnxruntime-react-native needs a class that Gradle 9 no longer has.
const versionNumber = 'ext.VersionNumber = [parse: { String text -> text.tokenize(".")[1].toInteger() }]';

// Its own library only supports memory pages of 4 KB. Phones with pages of 16 KB refuse to load it.
const pages = `subprojects { project ->
  if (project.name == 'onnxruntime-react-native') project.plugins.withId('com.android.library') {
    project.android.defaultConfig.externalNativeBuild.cmake.arguments '-DANDROID_SUPPORT_FLEXIBLE_PAGE_SIZES=ON'
  }
}`;

// Otherwise it uses the latest runtime, not the version that its JavaScript was tested with.
const sameVersion = `subprojects { project ->
  if (project.name == 'onnxruntime-react-native') {
    def installed = new groovy.json.JsonSlurper().parse(project.file('../package.json')).version
    project.configurations.all {
      resolutionStrategy.force 'com.microsoft.onnxruntime:onnxruntime-android:' + installed
    }
  }
}`;

// It names the tools of its own tests as parts of the app.
const noTestTools = `subprojects {
  configurations.all {
    exclude group: 'org.mockito'
    exclude group: 'junit'
  }
}`;

module.exports = (config) =>
  withProjectBuildGradle(config, (changed) => {
    const gradle = changed.modResults;
    for (const line of [versionNumber, pages, sameVersion, noTestTools])
      if (!gradle.contents.includes(line)) gradle.contents += `\n${line}\n`;
    return changed;
  });
