import { adhanSoundPill } from '@/core/adhan/sound-view';
import { isFastPaused } from '@/core/companion/fast-records';
import { lastTenNightAt } from '@/core/companion/nights';
import { ramadanChipView } from '@/core/companion/ramadan-chip';
import { type SeasonState, seasonal } from '@/core/companion/season';
import type { Settings } from '@/core/document/document';
import type { DeviceRecords, PersonRecords } from '@/core/document/records';
import type { StageKind } from '@/core/document/terms';
import type { PrayerContext } from '@/core/prayer/context';
import { selectStage, stageKinds } from '@/core/stage/selection';
import type { I18n } from '@/core/text/i18n';
import { pendingAdhanAt, silentWithoutNotifications } from './adhan';
import { type HomeView, homeView } from './view';

export type StageView = {
  /** The worlds from left to right, their names, and the place of the chosen one. */
  kinds: StageKind[];
  names: string[];
  index: number;
  season: SeasonState['which'];
  view: HomeView;
  /** "" for none. */
  pills: { day: string; quiet: string };
};

type StageInput = {
  person: PersonRecords;
  device: DeviceRecords;
  notificationsOn: boolean | null;
  /** The worlds that can be drawn at present. */
  worlds: readonly StageKind[];
};

/** Works out which worlds the stage has, which one it shows, and what the home says at this minute. */
export function stageView(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  { person, device, notificationsOn, worlds }: StageInput,
): StageView {
  const { at } = context;
  const { ambient } = settings;
  const fastPaused = isFastPaused(at, settings, person);
  const season = seasonal(context, settings);

  const wanted = (['ayah', 'names', 'falak', 'calendar'] as const).filter(
    (kind) => ambient[kind] && worlds.includes(kind),
  );
  const kinds = stageKinds(wanted, worlds.includes('season') ? season : undefined);
  const { kind: chosen } = selectStage({
    now: at,
    prayer: context,
    pendingAdhanAt: pendingAdhanAt(context, settings),
    focusMinutes: ambient.focusMinutes,
    // Ramadan takes the stage as iftar draws near, but not for a user who doesn't fast.
    seasonal: fastPaused && season.which === 'ramadan' ? { ...season, hold: false } : season,
    manual: ambient.stageMode,
    available: kinds,
  });
  const lastTenNight = lastTenNightAt(context, settings) !== null;
  return {
    kinds,
    names: kinds.map((kind) => i18n.t(`stage.mode.${(kind === 'season' && season.which) || kind}`)),
    index: Math.max(0, kinds.indexOf(chosen)),
    season: season.which,
    view: homeView(context, silentWithoutNotifications(settings, notificationsOn), i18n, {
      device,
      fastPaused,
      lastTenNight,
    }),
    pills: {
      day: ramadanChipView(context, settings, i18n) ?? '',
      quiet: adhanSoundPill(device, at, i18n, notificationsOn)?.text ?? '',
    },
  };
}
