import type { TasbihView } from '@/core/companion/prayer-cards';
import { widgetLink } from '@/core/notices/links';
import type { AyahWidget } from '@/core/widgets/ayah';
import type { PrayerWidget } from '@/core/widgets/prayer';
import type { TasbihRest } from '@/core/widgets/tasbih';
import { Box, Drawing, Words } from '@/src/platform/widget-parts';
import type { WidgetSize } from '@/src/platform/widgets.types';
import { color, font } from '@/src/ui/theme';
import { largestFit } from './fit';

// Draws the widgets. The phone knows only the fonts that app.json gives it, and no text that changes by itself.

const PADDING = 16;
/** The mushaf's font, by the name of its file. */
const MUSHAF = 'mushaf';

const fill = { width: 'match_parent', height: 'match_parent' } as const;
const row = { flexDirection: 'row', width: 'match_parent', alignItems: 'center' } as const;
const card = {
  ...fill,
  backgroundColor: color.night,
  borderRadius: 24,
  padding: PADDING,
  justifyContent: 'center',
  alignItems: 'center',
} as const;

const caps = { fontFamily: font.caps, fontSize: 11, letterSpacing: 1.5, color: color.gold } as const;
/** The mean width of a letter in `caps`. */
const CAPS_LETTER = 7;
const smallCaps = { ...caps, fontSize: 9, letterSpacing: 0.5 };
const small = { fontFamily: font.ui, fontSize: 12, color: color.cream3 } as const;
const body = { fontFamily: font.text, fontSize: 15, color: color.cream } as const;

type TextLine = { text: string; style: Parameters<typeof Words>[0]['style'] };
/** Text of one line. The widgets are laid out to the point, so it doesn't grow with the phone's text size. */
const TextLine = ({ text, style }: TextLine) => (
  <Words text={text} style={style} maxLines={1} truncate="END" allowFontScaling={false} />
);

const openOnTap = (uri: string) => ({ clickAction: 'OPEN_URI', clickActionData: { uri } });

const Message = ({ text, link }: { text: string; link: string }) => (
  <Box style={card} {...openOnTap(link)} accessibilityLabel={text}>
    <Words text={text} style={{ ...body, textAlign: 'center' }} allowFontScaling={false} />
  </Box>
);

export function PrayerDrawing({ view, size }: { view: PrayerWidget | string; size: WidgetSize }) {
  const link = widgetLink('prayerWidget');
  if (typeof view === 'string') return <Message text={view} link={link} />;
  const { place, hijri, label, prayer, time, fast, rows } = view;
  const isTall = size.height >= 140;
  const large = Math.min(32, Math.round(size.width * 0.08));
  return (
    <Box
      style={{ ...card, justifyContent: 'space-between' }}
      {...openOnTap(link)}
      accessibilityLabel={`${label} ${prayer} ${time}`}
    >
      {isTall && (
        <Box style={row}>
          <Box style={{ flex: 1 }}>
            <TextLine text={place} style={small} />
          </Box>
          <TextLine text={fast || hijri} style={small} />
        </Box>
      )}
      <Box style={{ ...row, flexGap: 10 }}>
        <TextLine text={label} style={caps} />
        <Box style={{ flex: 1 }}>
          <TextLine text={prayer} style={{ fontFamily: font.title, fontSize: large, color: color.cream }} />
        </Box>
        <TextLine text={time} style={{ fontFamily: font.numeral, fontSize: large, color: color.aqua }} />
      </Box>
      <Box style={row}>
        {rows.map((each) => (
          <Box key={each.prayer} style={{ flex: 1, alignItems: 'center' }}>
            <TextLine
              text={each.prayer}
              style={{ ...small, color: each.marked ? color.gold : color.cream3 }}
            />
            <TextLine
              text={each.time}
              style={{ ...body, fontFamily: font.numeral, color: each.marked ? color.gold : color.cream }}
            />
          </Box>
        ))}
      </Box>
    </Box>
  );
}

/** Quran is shown whole or not at all: what the widget has no room for is left out. */
export function AyahDrawing({ view, size }: { view: AyahWidget; size: WidgetSize }) {
  const { heading, arabic, mushaf, text, reference, link } = view;
  const width = size.width - 2 * PADDING;
  const room = size.height - 2 * PADDING - 2 * 20;
  const both = arabic && text ? 0.55 : 1;
  const arabicFit = arabic ? largestFit(arabic, { width, height: room * both, ...ARABIC }) : null;
  const textRoom = room - (arabicFit?.height ?? 0);
  const textFit = text ? largestFit(text, { width, height: textRoom, ...LATIN }) : null;
  const loneArabic = arabic && !textFit ? largestFit(arabic, { width, height: room, ...ARABIC }) : arabicFit;
  const isBare = !loneArabic && !textFit;
  return (
    <Box
      style={isBare ? { ...card, flexGap: 8 } : { ...card, justifyContent: 'space-between' }}
      {...openOnTap(link)}
      accessibilityLabel={[heading, text, reference].filter(Boolean).join('. ')}
    >
      <TextLine text={heading} style={width / heading.length < CAPS_LETTER ? smallCaps : caps} />
      {loneArabic && (
        <Words
          text={arabic}
          style={{
            width: 'match_parent',
            fontFamily: mushaf ? MUSHAF : font.arabic,
            fontSize: loneArabic.size,
            lineHeight: loneArabic.line,
            color: color.cream,
            textAlign: 'center',
          }}
          allowFontScaling={false}
        />
      )}
      {textFit && (
        <Words
          text={text}
          style={{
            ...body,
            width: 'match_parent',
            fontSize: textFit.size,
            lineHeight: textFit.line,
            color: arabic ? color.cream2 : color.cream,
            textAlign: 'center',
          }}
          allowFontScaling={false}
        />
      )}
      <TextLine text={reference} style={isBare ? body : small} />
    </Box>
  );
}

/** How wide a letter is and how high a line, in sizes of the text. */
const ARABIC = { letter: 0.41, line: 1.85, maxSize: 30, minSize: 17 };
const LATIN = { letter: 0.46, line: 1.3, maxSize: 17, minSize: 11 };

/** The whole widget is one large ring to tap. */
export function TasbihDrawing({ view, size }: { view: TasbihView | TasbihRest; size: WidgetSize }) {
  const link = widgetLink('tasbihWidget');
  if ('rest' in view) {
    return <Message text={[view.rest, view.next].filter(Boolean).join('\n')} link={link} />;
  }
  const { window, heading, rings, footer } = view;
  const isTall = size.height >= 170;
  const current = rings.find((ring) => ring.current);
  const tap = current ? { clickAction: 'COUNT', clickActionData: { window } } : openOnTap(link);
  const side = Math.min(
    96,
    size.height - 2 * PADDING - (isTall ? 70 : 44),
    (size.width - 2 * PADDING) / 3 - 12,
  );
  return (
    <Box
      style={{ ...card, flexGap: 10 }}
      {...tap}
      accessibilityLabel={current ? `${current.phrase} ${current.count}` : heading}
    >
      <TextLine text={heading} style={small} />
      <Box style={row}>
        {rings.map(({ phrase, count, of, full, current: isCurrent }) => (
          <Box key={phrase} style={{ flex: 1, alignItems: 'center' }}>
            <Drawing svg={ringSvg(count, of, full)} style={{ width: side, height: side }} />
            <TextLine text={phrase} style={{ ...small, color: isCurrent ? color.cream : color.cream3 }} />
          </Box>
        ))}
      </Box>
      {isTall && <TextLine text={footer} style={small} />}
    </Box>
  );
}

function ringSvg(count: number, of: number, full: boolean): string {
  const length = 2 * Math.PI * 44;
  const ink = full ? color.gold : color.aqua;
  const ring = (stroke: string, more = '') =>
    `<circle cx="50" cy="50" r="44" fill="none" stroke="${stroke}" stroke-width="6" ${more}/>`;
  const done = `stroke-linecap="round" stroke-dasharray="${(length * count) / of} ${length}" transform="rotate(-90 50 50)"`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">${ring('#1d3a4a')}${
    count ? ring(ink, done) : ''
  }<text x="50" y="61" text-anchor="middle" font-size="32" fill="${color.cream}">${count}</text></svg>`;
}
