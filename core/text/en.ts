import { about } from '@/core/text/en/about';
import { adhan } from '@/core/text/en/adhan';
import { adhanRecord } from '@/core/text/en/adhan-record';
import { ambient } from '@/core/text/en/ambient';
import { calendar } from '@/core/text/en/calendar';
import { car } from '@/core/text/en/car';
import { card } from '@/core/text/en/card';
import { city } from '@/core/text/en/city';
import { clock } from '@/core/text/en/clock';
import { companion } from '@/core/text/en/companion';
import { content } from '@/core/text/en/content';
import { contrib } from '@/core/text/en/contrib';
import { count } from '@/core/text/en/count';
import { deck } from '@/core/text/en/deck';
import { downloads } from '@/core/text/en/downloads';
import { dua } from '@/core/text/en/dua';
import { duration } from '@/core/text/en/duration';
import { eid } from '@/core/text/en/eid';
import { event } from '@/core/text/en/event';
import { exactAlarms } from '@/core/text/en/exact-alarms';
import { facility } from '@/core/text/en/facility';
import { falak } from '@/core/text/en/falak';
import { fast } from '@/core/text/en/fast';
import { firstRun } from '@/core/text/en/first-run';
import { glue } from '@/core/text/en/glue';
import { hifz } from '@/core/text/en/hifz';
import { hifzLesson } from '@/core/text/en/hifz-lesson';
import { hifzSide } from '@/core/text/en/hifz-side';
import { hijri } from '@/core/text/en/hijri';
import { hint } from '@/core/text/en/hint';
import { home } from '@/core/text/en/home';
import { iftar } from '@/core/text/en/iftar';
import { iftarActivity } from '@/core/text/en/iftar-activity';
import { iqamah } from '@/core/text/en/iqamah';
import { jumuah } from '@/core/text/en/jumuah';
import { kit } from '@/core/text/en/kit';
import { listen } from '@/core/text/en/listen';
import { location } from '@/core/text/en/location';
import { log } from '@/core/text/en/log';
import { masjid } from '@/core/text/en/masjid';
import { masjidAdd } from '@/core/text/en/masjid-add';
import { mode } from '@/core/text/en/mode';
import { more } from '@/core/text/en/more';
import { mtab } from '@/core/text/en/mtab';
import { names } from '@/core/text/en/names';
import { nearby } from '@/core/text/en/nearby';
import { night } from '@/core/text/en/night';
import { notice } from '@/core/text/en/notice';
import { notify } from '@/core/text/en/notify';
import { person } from '@/core/text/en/person';
import { place } from '@/core/text/en/place';
import { plan } from '@/core/text/en/plan';
import { player } from '@/core/text/en/player';
import { prayer } from '@/core/text/en/prayer';
import { qibla } from '@/core/text/en/qibla';
import { qtab } from '@/core/text/en/qtab';
import { quran } from '@/core/text/en/quran';
import { ramadan } from '@/core/text/en/ramadan';
import { reader } from '@/core/text/en/reader';
import { script } from '@/core/text/en/script';
import { season } from '@/core/text/en/season';
import { settings } from '@/core/text/en/settings';
import { shawwal } from '@/core/text/en/shawwal';
import { sheet } from '@/core/text/en/sheet';
import { size } from '@/core/text/en/size';
import { sound } from '@/core/text/en/sound';
import { stage } from '@/core/text/en/stage';
import { tab } from '@/core/text/en/tab';
import { tasbih } from '@/core/text/en/tasbih';
import { time } from '@/core/text/en/time';
import { today } from '@/core/text/en/today';
import { travel } from '@/core/text/en/travel';
import { tv } from '@/core/text/en/tv';
import { undo } from '@/core/text/en/undo';
import { update } from '@/core/text/en/update';
import { welcome } from '@/core/text/en/welcome';
import { widget } from '@/core/text/en/widget';

/**
 * Every text of the app by its key. A key begins with the name of its file in `en/`: `hifz.ts` has `hifz.again` and
 * `hifzR2.over`. New keys take the plain name.
 */
export const en = {
  ...about,
  ...adhan,
  ...adhanRecord,
  ...ambient,
  ...calendar,
  ...car,
  ...card,
  ...city,
  ...clock,
  ...companion,
  ...content,
  ...contrib,
  ...count,
  ...deck,
  ...downloads,
  ...dua,
  ...duration,
  ...eid,
  ...event,
  ...exactAlarms,
  ...facility,
  ...falak,
  ...fast,
  ...firstRun,
  ...glue,
  ...hifz,
  ...hifzLesson,
  ...hifzSide,
  ...hijri,
  ...hint,
  ...home,
  ...iftar,
  ...iftarActivity,
  ...iqamah,
  ...jumuah,
  ...kit,
  ...listen,
  ...location,
  ...log,
  ...masjid,
  ...masjidAdd,
  ...mode,
  ...more,
  ...mtab,
  ...names,
  ...nearby,
  ...night,
  ...notice,
  ...notify,
  ...person,
  ...place,
  ...plan,
  ...player,
  ...prayer,
  ...qibla,
  ...qtab,
  ...quran,
  ...ramadan,
  ...reader,
  ...script,
  ...season,
  ...settings,
  ...shawwal,
  ...sheet,
  ...size,
  ...sound,
  ...stage,
  ...tab,
  ...tasbih,
  ...time,
  ...today,
  ...travel,
  ...tv,
  ...undo,
  ...update,
  ...welcome,
  ...widget,
};

export type TextKey = keyof typeof en;
