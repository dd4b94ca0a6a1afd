import { useEffect, useState } from 'react';
import { parseSuggestions, type Suggestions, suggestUrl } from '@/core/masjid/address-suggestions';
import { getJson } from '@/src/platform/request';

const WAIT_MS = 400;
const NONE: Suggestions = { labels: [], attribution: '' };

/** Completes a typed address. Nothing is sent while `text` is null. */
export function useSuggestions(text: string | null) {
  const [found, setFound] = useState({ text: '', suggestions: NONE });
  const [taken, setTaken] = useState('');
  useEffect(() => {
    const address = text === null || text === taken ? null : suggestUrl(text);
    if (!address || text === null) return;
    let wanted = true;
    const timer = setTimeout(async () => {
      const { body, error } = await getJson(address);
      if (wanted) setFound({ text, suggestions: error ? NONE : parseSuggestions(body) });
    }, WAIT_MS);
    return () => {
      wanted = false;
      clearTimeout(timer);
    };
  }, [text, taken]);
  return {
    suggestions: text !== null && found.text === text && text !== taken ? found.suggestions : NONE,
    take: setTaken,
  };
}
