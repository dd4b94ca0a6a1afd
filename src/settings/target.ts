import { router, useFocusEffect, useLocalSearchParams } from 'expo-router';
import { useCallback, useMemo, useSyncExternalStore } from 'react';
import { contentList, onContentList } from '@/core/content/list';
import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import { fillMissingFields, migrateSettings } from '@/core/document/migrate';
import type { UnknownRecord } from '@/core/json';
import { collectionSizes, curatedVerses } from '@/core/quran/verses';
import { type RowsContext, rowValueText, type SettingsActions, type SettingsRow } from '@/core/settings/rows';
import { buildSections, type SettingsSectionModel } from '@/core/settings/sections';
import { sendErrorKey } from '@/core/tv/messages';
import { tvRowsContext } from '@/core/tv/settings-rows';
import { readMasjidSite } from '@/src/masjid/lookup';
import { requestPlanSheet } from '@/src/plans/sheets';
import { arabicText } from '@/src/platform/arabic-text';
import { openPlace } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import type { UseSelector } from '@/src/state/shared-state';
import { toast } from '@/src/state/toast';
import { tvs } from '@/src/state/tvs';
import { useI18n } from '@/src/ui/i18n';

/** The settings that a screen shows and changes: this phone's, or those of the TV in its address. */
export type SettingsTarget = {
  tv: string | null;
  context: RowsContext;
  sections: readonly SettingsSectionModel[];
  read: () => Settings;
  /** As `settings.use`. */
  use: UseSelector<Settings>;
  /** False if the change couldn't be saved. A TV reports the result later. */
  apply: (change: (settings: Settings) => Settings, row: SettingsRow) => boolean;
};

/** Long enough to read a whole sentence. */
const REFUSED_MS = 4000;

const ACTIONS: SettingsActions = {
  openMasjid: () => openPlace('/masjid'),
  openReadingPlan: () => requestPlanSheet(),
  openAdhanSound: () => router.push('/adhan-sound'),
  testAdhan: () => router.push({ pathname: '/adhan', params: { prayer: 'dhuhr' } }),
  testFajrAdhan: () => router.push({ pathname: '/adhan', params: { prayer: 'fajr' } }),
};

/** Null until the TV's settings are known. */
export function useTarget(): SettingsTarget | null {
  const { tv = null } = useLocalSearchParams<{ tv?: string }>();
  const i18n = useI18n();
  const content = useSyncExternalStore(onContentList, contentList);
  const state = tvs.use((known) => (tv === null ? null : (known.view(tv)?.state ?? null)));
  const { idleShows, takesCatalog } = useMemo(() => tvRowsContext(state), [state]);
  // A TV of another version may lack fields that the rows read.
  const whole = useMemo(() => state && migrateSettings(state.settings), [state]);

  useFocusEffect(useCallback(() => (tv === null ? undefined : tvs.watch(tv)), [tv]));

  const context = useMemo<RowsContext>(
    () => ({
      i18n,
      device: tv === null ? 'phone' : 'tv',
      now: () => new Date(),
      collections: collectionSizes(curatedVerses()),
      readMasjidSite,
      idleShows,
      takesCatalog,
      nativeText: arabicText !== null,
    }),
    [i18n, tv, idleShows, takesCatalog],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: the rows read the content list
  const sections = useMemo(() => buildSections(context, ACTIONS), [context, content]);

  if (tv === null) return { tv, context, sections, ...settings, apply: (change) => settings.update(change) };
  if (!whole) return null;
  const send = async (change: (now: Settings) => Settings, what: string) => {
    const sent = await tvs.patch(
      tv,
      (now) => {
        fillMissingFields(now as unknown as UnknownRecord);
        return change(now);
      },
      what,
    );
    if (!sent.ok) toast(i18n.t(sendErrorKey(sent.error)), REFUSED_MS);
  };
  return {
    tv,
    context,
    sections,
    read: () => whole,
    use: <Part>(pick?: (of: Settings) => Part) => (pick ? pick(whole) : whole) as Part,
    apply: (change, row) => {
      const value = rowValueText(context, row, change(whole));
      const what = [row.label, value].filter(Boolean).join(' · ');
      send(change, what).catch((error) => log('tv-not-changed', error));
      return true;
    },
  };
}
