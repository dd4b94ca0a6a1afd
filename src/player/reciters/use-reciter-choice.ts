import { useRef, useState } from 'react';
import { isAddedContent } from '@/core/content/list';
import { settingsField, subfield } from '@/core/document/settings-fields';
import { catalogTablesRefused } from '@/src/content/catalog';
import { markContentChosen } from '@/src/content/new-content';
import { timings } from '@/src/player/timings';
import { settings } from '@/src/state/settings';

type Check = { id: string; state: 'checking' | 'failed' | 'refused' };

/**
 * Chooses a reciter. One from a catalog has to load its timings first, since it can't be played without them: `check`
 * says how that goes.
 */
export function useReciterChoice() {
  const [check, setCheck] = useState<Check | null>(null);
  const lastChosen = useRef('');
  const selectReciter = (id: string) => {
    settings.update((now) => subfield(settingsField('quran'), 'reciter').set(now, id));
    markContentChosen({ of: 'pack', id });
    setCheck(null);
  };
  const choose = async (id: string) => {
    if (check?.id === id && check.state === 'checking') return;
    lastChosen.current = id;
    if (!isAddedContent('pack', id) || timings.read(id)) return selectReciter(id);
    setCheck({ id, state: 'checking' });
    const isLoaded = await timings.open(id);
    if (lastChosen.current !== id) return;
    if (isLoaded) selectReciter(id);
    else setCheck({ id, state: catalogTablesRefused(id) ? 'refused' : 'failed' });
  };
  return { check, choose: (id: string) => void choose(id) };
}
