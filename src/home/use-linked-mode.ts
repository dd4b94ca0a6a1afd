import { useLocalSearchParams, useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import type { StageKind } from '@/core/document/terms';
import { linkedMode, MODE_PARAM } from '@/core/notices/links';

/** Hears of each link that opens the home in one of these worlds. */
export function useLinkedMode(kinds: readonly StageKind[], show: (kind: StageKind) => void) {
  const { [MODE_PARAM]: asked } = useLocalSearchParams();
  const navigation = useNavigation<{ setParams: (params: object) => void }>();
  const arrive = useEffectEvent((value: unknown) => {
    const kind = linkedMode(value, kinds);
    if (kind) show(kind);
  });
  useEffect(() => {
    if (asked === undefined) return;
    arrive(asked);
    // Off the address, so that the same link is heard again; on the app's first screen that works only in a moment.
    const soon = setTimeout(() => navigation.setParams({ [MODE_PARAM]: undefined }));
    return () => clearTimeout(soon);
  }, [asked, navigation]);
}
