const { AndroidConfig, withAndroidStyles } = require('expo/config-plugins');

// React Native gives a text the height of the lines that it breaks by the letters' widths. From Android 15 on, the text
// would be drawn with a line more where a letter reaches out of its width, and that line, often one word, not be seen.
module.exports = (config) =>
  withAndroidStyles(config, (changed) => {
    changed.modResults = AndroidConfig.Styles.assignStylesValue(changed.modResults, {
      add: true,
      parent: AndroidConfig.Styles.getAppThemeGroup(),
      name: 'android:useBoundsForWidth',
      value: 'false',
      targetApi: '35',
    });
    return changed;
  });
