const { withAppBuildGradle } = require('expo/config-plugins');

// The template signs releases with a publicly known key, so that anybody's package would pass as an update of the app.
const ownKey = `// Signs a release with the key that these name, as environment variables or Gradle properties.
def releaseKey = ['VELMO_STORE_FILE', 'VELMO_STORE_PASSWORD', 'VELMO_KEY_ALIAS', 'VELMO_KEY_PASSWORD'].collectEntries {
  [(it): System.getenv(it) ?: findProperty(it)]
}
def missingOfKey = releaseKey.findAll { !it.value }.keySet().join(', ')

android {
  signingConfigs {
    release {
      if (!missingOfKey) {
        storeFile rootDir.parentFile.toPath().resolve(releaseKey.VELMO_STORE_FILE).toFile()
        storePassword releaseKey.VELMO_STORE_PASSWORD
        keyAlias releaseKey.VELMO_KEY_ALIAS
        keyPassword releaseKey.VELMO_KEY_PASSWORD
      }
    }
  }
  buildTypes {
    release {
      signingConfig signingConfigs.release
    }
  }
}

gradle.taskGraph.whenReady { graph ->
  if (missingOfKey && graph.hasTask("\${project.path}:preReleaseBuild"))
    throw new GradleException("A release is signed with your own key. Set \${missingOfKey}: README.md tells how.")
}`;

module.exports = (config) =>
  withAppBuildGradle(config, (changed) => {
    const gradle = changed.modResults;
    if (!gradle.contents.includes(ownKey)) gradle.contents += `\n${ownKey}\n`;
    return changed;
  });
