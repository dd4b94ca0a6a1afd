const { withMainActivity } = require('expo/config-plugins');

// Once Android has ended the app in the background, it opens it again with the link that had opened it first, and then
// hands over the tapped one, which React Native misses: an ayah of days ago would open at each start.
const added = {
  'import android.os.Bundle\n': 'import android.content.Intent\n',
  '    super.onCreate(null)\n': `    val again = savedInstanceState != null || intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0
    if (again) intent = Intent()
`,
  '  /**\n   * Returns the name of the main component': `  override fun onNewIntent(intent: Intent) {
    setIntent(intent)
    super.onNewIntent(intent)
  }

`,
};

module.exports = (config) =>
  withMainActivity(config, (changed) => {
    const activity = changed.modResults;
    for (const [before, code] of Object.entries(added)) {
      if (activity.contents.includes(code)) continue;
      if (!activity.contents.includes(before)) throw new Error(`MainActivity lacks: ${before}`);
      activity.contents = activity.contents.replace(before, code + before);
    }
    return changed;
  });
