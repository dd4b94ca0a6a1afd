import { useEffect, useEffectEvent } from 'react';
import { log } from '@/core/document/log';
import { afterRestore } from '@/core/document/store';
import { location } from '@/src/platform/location';
import { recheckNotifications } from '@/src/state/permissions';
import { settings } from '@/src/state/settings';
import { restored } from '@/src/state/stored';

/** After a restore on a new phone the settings are there, but not the permissions: asks for them once more. */
export function AskPermissionsAgain() {
  const askAgain = useEffectEvent(async () => {
    if (!restored.read()) return;
    const needs = afterRestore(settings.read(), true);
    if (needs.notifications) await recheckNotifications({ ask: true });
    if (needs.location) {
      const { granted, canAskAgain } = await location.permission();
      if (!granted && canAskAgain) await location.askPermission();
    }
    restored.clear();
  });
  useEffect(() => {
    askAgain().catch((error) => log('restore-ask-failed', error));
  }, []);
  return null;
}
