import { isRecord } from '@/core/json';
import { GEO_SERVICE } from '@/core/text/addresses';

const [SUGGEST_MIN, SUGGEST_MAX] = [3, 120];
const SUGGESTIONS_MAX = 6;
const LABEL_MAX = 200;
const ATTRIBUTION_MAX = 120;

/** The request that completes a typed address. Null if the text is too short or too long. */
export function suggestUrl(typed: string): string | null {
  const text = typed.trim();
  return text.length < SUGGEST_MIN || text.length > SUGGEST_MAX
    ? null
    : `${GEO_SERVICE}/v1/suggest?q=${encodeURIComponent(text)}`;
}

export type Suggestions = { labels: string[]; attribution: string };

export function parseSuggestions(json: unknown): Suggestions {
  if (!isRecord(json)) return { labels: [], attribution: '' };
  const { suggestions, attribution } = json;
  const labels = (Array.isArray(suggestions) ? suggestions : []).flatMap((each) => {
    const label = isRecord(each) && typeof each.label === 'string' ? each.label.trim() : '';
    return label ? [label.slice(0, LABEL_MAX)] : [];
  });
  return {
    labels: labels.slice(0, SUGGESTIONS_MAX),
    attribution: typeof attribution === 'string' ? attribution.slice(0, ATTRIBUTION_MAX) : '',
  };
}
