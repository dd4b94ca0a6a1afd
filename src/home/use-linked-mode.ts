import { useLocalSearchParams, useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import type { StageKind } from '@/core/document/terms';
import { linkedMode, MODE_PARAM } from '@/core/notices/links';

/** Calls `show` for each link that opens the home in one of these worlds. */
export function useLinkedMode(kinds: readonly StageKind[], show: (kind: StageKind) => void) {
  const { [MODE_PARAM]: asked } = useLocalSearchParams();
  const navigation = useNavigation<{ setParams: (params: object) => void }>();
  const follow = useEffectEvent((value: unknown) => {
    const kind = linkedMode(value, kinds);
    if (kind) show(kind);
  });
  useEffect(() => {
    if (asked === undefined) return;
    follow(asked);
    // Removes the parameter from the address, so that the same link works again. On the app's first screen the
    // navigation isn't ready for that at once.
    const soon = setTimeout(() => navigation.setParams({ [MODE_PARAM]: undefined }));
    return () => clearTimeout(soon);
  }, [asked, navigation]);
}
