import { useLocalSearchParams } from 'expo-router';
import { Fragment, useState } from 'react';
import { resolveScreen } from '@/core/settings/screens';
import { selfUpdates } from '@/src/content/updates';
import { car } from '@/src/platform/car';
import { useI18n } from '@/src/ui/i18n';
import { Redirect } from '@/src/ui/Redirect';
import { RowsPage } from '@/src/ui/RowsPage';
import { FailedLine, LeadText, RowGroup } from '@/src/ui/rows';
import { DoorRow } from './DoorRow';
import { SettingRow } from './SettingRow';
import { StatusCard } from './StatusCard';
import { type SettingsTarget, useTarget } from './target';

const FEATURES = { selfUpdates, car: car !== null };

/** One settings screen below the settings tab. */
export function SettingsSection() {
  const target = useTarget();
  return target && <Rows target={target} />;
}

function Rows({ target }: { target: SettingsTarget }) {
  const { section } = useLocalSearchParams<{ section: string }>();
  const { t } = useI18n();
  const [refused, setRefused] = useState<string | null>(null);
  const { sections, context } = target;
  const view = target.use((chosen) => resolveScreen(section, sections, chosen, context.device, FEATURES));
  if (!view) return <Redirect href="/settings" />;

  const apply: SettingsTarget['apply'] = (change, row) => {
    const saved = target.apply(change, row);
    setRefused(saved ? null : row.id);
    return saved;
  };
  return (
    <RowsPage title={t(view.title)} testID="settings.section">
      {view.status && <StatusCard />}
      {view.lead && <LeadText>{t(view.lead)}</LeadText>}
      {view.groups.map(({ title, items }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: groups keep their order
        <RowGroup key={index} title={title && t(title)}>
          {items.map((item) =>
            'door' in item ? (
              <DoorRow key={item.door} door={item.door} />
            ) : (
              <Fragment key={item.row.id}>
                <SettingRow row={item.row} target={target} apply={apply} />
                {refused === item.row.id && <FailedLine text={t('settingsR3.saveFailed')} />}
              </Fragment>
            ),
          )}
        </RowGroup>
      ))}
    </RowsPage>
  );
}
