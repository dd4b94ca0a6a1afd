import type { ComponentProps, ComponentType, ContextType, PropsWithChildren } from 'react';
import { surahName } from '@/core/player/texts';
import type { NoticeRoute } from '@/core/shell/notice-taps';
import type { StackRoute } from '@/core/shell/stack';
import { AdhanSync } from '@/src/adhan/AdhanSync';
import { CarSync } from '@/src/car/CarSync';
import { CompanionQuestions } from '@/src/companion/CompanionQuestions';
import { COMPANION_CARDS } from '@/src/companion/cards/all-cards';
import { DaysOffCloser } from '@/src/companion/DaysOffCloser';
import { FastNoticeButtons } from '@/src/companion/FastNoticeButtons';
import { CalendarFastSheet } from '@/src/companion/FastSheets';
import { CatalogSync } from '@/src/content/catalog';
import { UpdateSync } from '@/src/content/updates';
import { VoiceDownloadResumer } from '@/src/content/VoiceDownloadResumer';
import { PagesDownloadResumer } from '@/src/downloads/PagesDownloadResumer';
import { ListeningAidContext } from '@/src/hifz/aid';
import { HifzSide } from '@/src/hifz/HifzSide';
import { SetupSheet } from '@/src/hifz/SetupSheet';
import { HOME_CARDS } from '@/src/home/deck/MasjidCards';
import { CardSlots } from '@/src/home/deck/TopCards';
import { LISTENING_AID } from '@/src/listening/aid';
import { RecordingsSweep } from '@/src/listening/contribution/RecordingsSweep';
import { MasjidSync } from '@/src/masjid/MasjidSync';
import { NoticesSync } from '@/src/notices/NoticesSync';
import { PlaceFollower } from '@/src/places/PlaceFollower';
import { openPlanReading } from '@/src/plans/open-plan';
import { PlanSheets } from '@/src/plans/PlanSheets';
import { PlanUpkeep } from '@/src/plans/PlanUpkeep';
import { PlayerToasts } from '@/src/player/PlayerToasts';
import { ReciterSheet } from '@/src/player/ReciterSheet';
import { QuranPreloader } from '@/src/quran/QuranPreloader';
import { HifzSideContext } from '@/src/quran-tab/sides';
import { ReadingSheet } from '@/src/reader/sheets/ReadingSheet';
import { CompanionSettingsSheet } from '@/src/settings/CompanionSettingsSheet';
import { DoorSheets } from '@/src/settings/DoorRow';
import { DaySheet } from '@/src/stage/calendar/day-sheet';
import { OTHER_WORLDS } from '@/src/stage/other-worlds';
import { PrayerGround, PrayerWorld } from '@/src/stage/PrayerWorld';
import { type Worlds, WorldsContext } from '@/src/stage/worlds';
import { openOnce } from '@/src/state/open-once';
import { RecordsUpkeep } from '@/src/state/RecordsUpkeep';
import { TvLoader } from '@/src/tv/TvLoader';
import { WidgetSync } from '@/src/widgets/WidgetSync';

// What each area adds to the rest of the app beside its own screens. A new area gets a record here.

type Taps = { [To in NoticeRoute['to']]: (route: Extract<NoticeRoute, { to: To }>) => void };

type Area = {
  /** Its screens on the stack, by the files of `app/`. */
  routes?: readonly StackRoute[];
  /** Its components that are mounted as long as the app runs. Most render nothing. */
  background?: readonly ComponentType[];
  /** Its worlds on the home's stage. */
  worlds?: Worlds;
  /** Its cards on top of the home's deck. */
  cards?: ComponentProps<typeof CardSlots>['value'];
  /** The sheets that its rows in the settings open. */
  sheets?: ComponentProps<typeof DoorSheets>['value'];
  /** What a day of the calendar opens. */
  daySheet?: ContextType<typeof DaySheet>;
  /** Where its notices lead. */
  taps?: Partial<Taps>;
};

const AREAS = {
  home: {
    cards: HOME_CARDS,
    worlds: { prayer: { Ground: PrayerGround, Words: PrayerWorld } },
    taps: { home: () => openOnce('/') },
  },
  places: {
    routes: [{ route: 'location', title: 'location.title' }],
    background: [PlaceFollower],
  },
  adhan: {
    routes: [
      { route: 'adhan', headerless: true, over: 'fullScreenModal' },
      { route: 'adhan-sound', headerless: true, over: 'transparentModal' },
    ],
    background: [AdhanSync, NoticesSync],
    taps: {
      adhan: ({ prayer, at, id }) => openOnce({ pathname: '/adhan', params: { prayer, at, id } }),
    },
  },
  masjid: {
    routes: [
      { route: 'masjid-page' },
      { route: 'masjid-add', title: 'masjidAdd.title' },
      { route: 'iqamah' },
    ],
    background: [MasjidSync],
  },
  quran: {
    routes: [
      { route: 'surah/[n]', headerless: true, titleOf: ({ n }) => surahName(Number(n)) },
      { route: 'verse', title: 'quran.details' },
    ],
    background: [QuranPreloader],
    sheets: { reading: ReadingSheet },
  },
  player: { sheets: { reciter: ReciterSheet }, background: [PlayerToasts] },
  car: { routes: [{ route: 'car', title: 'car.title' }], background: [CarSync] },
  listening: {
    routes: [
      { route: 'listen', title: 'listen.title' },
      { route: 'hifz/tasmi', headerless: true },
      { route: 'hifz/contribute', title: 'contrib.title' },
    ],
    background: [RecordingsSweep],
  },
  hifz: {
    sheets: { hifzSetup: SetupSheet },
    routes: [
      { route: 'hifz/index', headerless: true },
      { route: 'hifz/lesson', headerless: true },
      { route: 'hifz/portion' },
      { route: 'hifz/session' },
      { route: 'hifz/learn', headerless: true },
    ],
  },
  plans: {
    background: [PlanUpkeep, PlanSheets],
    taps: {
      plan: ({ reading }) => openPlanReading(reading, `notice-${Date.now()}`),
    },
  },
  companion: {
    routes: [{ route: 'season' }, { route: 'fast-later', headerless: true, over: 'transparentModal' }],
    background: [FastNoticeButtons, DaysOffCloser, CompanionQuestions],
    cards: COMPANION_CARDS,
    sheets: { companion: CompanionSettingsSheet },
    daySheet: CalendarFastSheet,
    taps: { fastLater: ({ day }) => openOnce({ pathname: '/fast-later', params: { day } }) },
  },
  content: {
    routes: [{ route: 'downloads', title: 'downloads.title' }],
    background: [CatalogSync, UpdateSync, VoiceDownloadResumer, PagesDownloadResumer],
  },
  stage: {
    routes: [{ route: 'calendar', title: 'mode.calendarScreen' }],
    worlds: OTHER_WORLDS,
  },
  tv: {
    background: [TvLoader],
    routes: [
      { route: 'pair', title: 'tvs.pair' },
      { route: 'tvs/index', title: 'tvs.title' },
      { route: 'tvs/pair', title: 'tvs.pair' },
      { route: 'tvs/[tv]' },
      { route: 'tvs/send', title: 'tvs.send.title' },
      { route: 'tvs/surah', title: 'tvs.quran.choose' },
      { route: 'tvs/settings', title: 'tvs.settings.edit' },
    ],
  },
  widgets: { background: [WidgetSync] },
  settings: {
    routes: [
      { route: 'settings/[section]' },
      { route: 'time' },
      { route: 'choose' },
      { route: 'log', title: 'more.log' },
    ],
    background: [RecordsUpkeep],
  },
} satisfies Record<string, Area>;

const areas: readonly Area[] = Object.values(AREAS);
const collect = <Piece,>(pieces: (area: Area) => readonly Piece[] | undefined) =>
  areas.flatMap((area) => pieces(area) ?? []);

/** The stack: the tabs, the first run, and the screens of all areas. */
export const ROUTES: readonly StackRoute[] = [
  { route: '(tabs)', headerless: true },
  { route: 'first-run', headerless: true, noBackSwipe: true },
  { route: '+not-found', headerless: true },
  ...collect(({ routes }) => routes),
];

/** What happens after a tap on a notice, by where it leads. */
export const NOTICE_TAPS: Taps = {
  ...AREAS.home.taps,
  ...AREAS.adhan.taps,
  ...AREAS.plans.taps,
  ...AREAS.companion.taps,
};

const BACKGROUND = collect(({ background }) => background);
const CARDS = collect(({ cards }) => cards);
const WORLDS: Worlds = Object.assign({}, ...areas.map(({ worlds }) => worlds));
const SHEETS: Area['sheets'] = Object.assign({}, ...areas.map(({ sheets }) => sheets));

export const AreaBackground = () => BACKGROUND.map((Part) => <Part key={Part.name} />);

/** Provides the screens with what the areas add to them. */
export const AreaProviders = ({ children }: PropsWithChildren) => (
  <WorldsContext value={WORLDS}>
    <CardSlots value={CARDS}>
      <DoorSheets value={SHEETS ?? {}}>
        <DaySheet value={AREAS.companion.daySheet}>
          <HifzSideContext value={HifzSide}>
            <ListeningAidContext value={LISTENING_AID}>{children}</ListeningAidContext>
          </HifzSideContext>
        </DaySheet>
      </DoorSheets>
    </CardSlots>
  </WorldsContext>
);
