import { thoughtOfDay } from '@/core/companion/invitation';
import { beyondTheApp, companionLevel } from '@/core/companion/level';
import { nightCardView, thoughtVerse } from '@/core/companion/prayer-cards';
import type { Settings } from '@/core/document/document';
import { prayersAt } from '@/core/document/updaters';
import { reckoningOf } from '@/core/masjid/reckoning';
import { widgetLink } from '@/core/notices/links';
import { addDays, todayAt } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import { tryCalculate } from '@/core/prayer/day';
import { placeDay, ramadanDay } from '@/core/prayer/hijri';
import { type PlainVerse, scriptVerse, tokenText } from '@/core/quran/script-verse';
import type { QuranText } from '@/core/quran/text';
import { quranCardView } from '@/core/quran/verse-card';
import { ayahOfTheDay, type CuratedVerse } from '@/core/quran/verses';
import type { I18n } from '@/core/text/i18n';

export type AyahWidget = {
  heading: string;
  arabic: string;
  /** Whether the Arabic is in the mushaf's script, which has a font of its own. */
  mushaf: boolean;
  text: string;
  reference: string;
  /** Opens what the widget shows. */
  link: string;
};

type AyahSources = { verses: readonly CuratedVerse[]; text: QuranText };

/**
 * What the ayah widget shows at a moment: the ayah of the day. If the user wants the companion outside of the app as
 * well, it shows at certain hours the morning's question, the verse that answers it, or the dua of the last ten nights.
 */
export function ayahWidget(
  now: Date,
  settings: Settings,
  i18n: I18n,
  { verses, text }: AyahSources,
): AyahWidget {
  const context = settings.setupComplete ? tryCalculate(() => prayersAt(now, settings)) : null;
  const word =
    context &&
    beyondTheApp(companionLevel(now, settings)) &&
    (nightWidget(context, settings, i18n) ?? thoughtWidget(context, settings, i18n, text));
  if (word) return word;

  const day = placeDay(now, settings.location.zone ?? '');
  const ramadan = ramadanDay(day, reckoningOf(settings)) !== null;
  const verse = ayahOfTheDay(verses, day, ramadan, settings.quran.collection);
  if (!verse) {
    const heading = i18n.t('quran.ayahOfTheDay');
    return { heading, arabic: '', mushaf: false, text: '', reference: '', link: widgetLink('ayahEmpty') };
  }
  const { label, arabic, translation, reference } = quranCardView(verse, settings, i18n);
  return {
    heading: label,
    ...(arabic ? inMushaf(text, verse) : { arabic: '', mushaf: false }),
    text: translation,
    reference,
    link: widgetLink('ayahVerse', `${verse.surah}:${verse.from}`),
  };
}

/** Leaves out the Arabic if the mushaf's text isn't there: no font sets the plain text as a mushaf does. */
function inMushaf(text: QuranText, verse: PlainVerse) {
  const script = scriptVerse(text, verse);
  return { arabic: script ? tokenText(script.tokens) : '', mushaf: script !== null };
}

function nightWidget(context: PrayerContext, settings: Settings, i18n: I18n): AyahWidget | null {
  const night = nightCardView(context, settings, i18n);
  if (!night) return null;
  const { heading, dua, reading } = night;
  const { arabic, meaning, reference } = dua;
  const link = widgetLink('ayahNight', `${reading.surah}:${reading.ayah}`);
  return { heading, arabic, mushaf: false, text: meaning, reference, link };
}

/** The question of the morning, and from dhuhr until the next fajr the verse that answers it. */
function thoughtWidget(
  { at, today }: PrayerContext,
  settings: Settings,
  i18n: I18n,
  text: QuranText,
): AyahWidget {
  const { t } = i18n;
  const date = todayAt(at, settings);
  const thought = thoughtOfDay(at < today.fajr ? addDays(date, -1) : date);
  if (at >= today.fajr && at < today.dhuhr) {
    const reference = t('companion.question.when', { time: i18n.time(today.dhuhr) });
    const link = widgetLink('ayahQuestion');
    const heading = t('companion.question.heading');
    return { heading, arabic: '', mushaf: false, text: thought.question, reference, link };
  }
  const verse = thoughtVerse(thought, i18n);
  const { meaning, reference, surah, from } = verse;
  const link = widgetLink('ayahThoughtVerse', `${surah}:${from}`);
  return { heading: t('companion.verse.heading'), ...inMushaf(text, verse), text: meaning, reference, link };
}
