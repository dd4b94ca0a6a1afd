import { widgetLink } from '@/core/adhan/links';
import { beyondTheApp, companionLevel } from '@/core/companion/companion';
import { invitationView, nightCardView } from '@/core/companion/prayer-cards';
import type { Settings } from '@/core/document/document';
import type { DeviceRecords } from '@/core/document/records';
import { prayersAt } from '@/core/document/updaters';
import { reckoningOf } from '@/core/masjid/reckoning';
import type { PrayerContext } from '@/core/prayer/context';
import { ifCalculable } from '@/core/prayer/day';
import { placeDay, ramadanDay } from '@/core/prayer/hijri';
import { scriptVerse, tokenText } from '@/core/quran/script-verse';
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
  /** Opens the very thing that is shown. */
  link: string;
};

export type AyahSources = { verses: readonly CuratedVerse[]; text: QuranText; device: DeviceRecords };

/**
 * What the ayah widget shows at a moment: the ayah of the day; for those who want the companion's word outside of the
 * app, in its hours, the morning's question, the verse that answers it, and the dua of the last ten nights.
 */
export function ayahWidget(
  now: Date,
  settings: Settings,
  i18n: I18n,
  { verses, text, device }: AyahSources,
): AyahWidget {
  const context = settings.setupComplete ? ifCalculable(() => prayersAt(now, settings)) : null;
  const word =
    context &&
    beyondTheApp(companionLevel(now, settings)) &&
    (ofTheNight(context, settings, i18n) ?? ofTheDay(context, settings, i18n, device));
  if (word) return word;

  const day = placeDay(now, settings.location.zone ?? '');
  const ramadan = ramadanDay(day, reckoningOf(settings)) !== null;
  const verse = ayahOfTheDay(verses, day, ramadan, settings.quran.collection);
  if (!verse) {
    const heading = i18n.t('quran.ayahOfTheDay');
    return { heading, arabic: '', mushaf: false, text: '', reference: '', link: widgetLink('ayahEmpty') };
  }
  const { label, arabic, translation, reference } = quranCardView(verse, settings, i18n);
  const script = arabic ? scriptVerse(text, verse) : null;
  return {
    heading: label,
    arabic: script ? tokenText(script.tokens) : arabic,
    mushaf: script !== null,
    text: translation,
    reference,
    link: widgetLink('ayahVerse', `${verse.surah}:${verse.from}`),
  };
}

function ofTheNight(context: PrayerContext, settings: Settings, i18n: I18n): AyahWidget | null {
  const night = nightCardView(context, settings, i18n);
  if (!night) return null;
  const { heading, dua, reading } = night;
  const { arabic, meaning, reference } = dua;
  const link = widgetLink('ayahNight', `${reading.surah}:${reading.ayah}`);
  return { heading, arabic, mushaf: false, text: meaning, reference, link };
}

function ofTheDay(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  device: DeviceRecords,
): AyahWidget | null {
  const invitation = invitationView(context, settings, device, i18n);
  if (!invitation) return null;
  const { kind, verse, question, when } = invitation;
  if (kind === 'question') {
    const heading = i18n.t('companion.question.heading');
    const link = widgetLink('ayahQuestion');
    return { heading, arabic: '', mushaf: false, text: question, reference: when, link };
  }
  if (!verse) return null;
  const { arabic, meaning, reference, surah, ayah } = verse;
  const link = widgetLink('ayahThoughtVerse', `${surah}:${ayah}`);
  return { heading: invitation.heading, arabic, mushaf: false, text: meaning, reference, link };
}
