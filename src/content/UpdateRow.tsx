import { View } from 'react-native';
import { updateLines } from '@/core/content/update-view';
import { useI18n } from '@/src/ui/i18n';
import { RowCard } from '@/src/ui/RowCard';
import { updates, useUpdates } from './updates';

/** Offers a new version of the app. Renders nothing if there is none. */
export function UpdateRow() {
  const update = useUpdates();
  const lines = updateLines(update, useI18n());
  if (!lines) return null;
  const busy = update.status === 'downloading' || update.status === 'installing';
  return (
    <View style={{ marginTop: 16 }}>
      <RowCard icon={{ tab: 'more' }} gold {...lines} onPress={busy ? undefined : () => updates.install()} />
    </View>
  );
}
