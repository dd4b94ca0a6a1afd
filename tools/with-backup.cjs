const { mkdirSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { AndroidConfig, withAndroidManifest, withDangerousMod } = require('expo/config-plugins');

// Android's backup takes only this database along to a new phone. The app recognises a new phone because its other
// database is missing there.
const travelling = '<include domain="file" path="SQLite/velmo-travels.db" />';
const rules = {
  backup_to_android_11: `<full-backup-content>${travelling}</full-backup-content>`,
  backup: `<data-extraction-rules>
  <cloud-backup>${travelling}</cloud-backup>
  <device-transfer>${travelling}</device-transfer>
</data-extraction-rules>`,
};

const withRules = (config) =>
  withDangerousMod(config, [
    'android',
    ({ modRequest, ...rest }) => {
      const folder = join(modRequest.platformProjectRoot, 'app/src/main/res/xml');
      mkdirSync(folder, { recursive: true });
      for (const [name, xml] of Object.entries(rules)) writeFileSync(join(folder, `${name}.xml`), `${xml}\n`);
      return { modRequest, ...rest };
    },
  ]);

module.exports = (config) =>
  withAndroidManifest(withRules(config), (changed) => {
    const { $: application } = AndroidConfig.Manifest.getMainApplicationOrThrow(changed.modResults);
    application['android:allowBackup'] = 'true';
    application['android:fullBackupContent'] = '@xml/backup_to_android_11';
    application['android:dataExtractionRules'] = '@xml/backup';
    return changed;
  });
