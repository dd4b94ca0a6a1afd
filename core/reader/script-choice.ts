import { scriptLayers } from '@/core/content/list';
import type { Settings } from '@/core/document/document';
import { needsScriptQuestion } from '@/core/document/updaters';
import type { TextKey } from '@/core/text/en';

type ScriptChoice = { id: string; name: TextKey; who: TextKey };

const SCRIPTS: readonly ScriptChoice[] = [
  { id: 'ar-madinah', name: 'script.ask.madinah', who: 'script.ask.madinah.who' },
  { id: 'ar-indopak', name: 'script.ask.indopak', who: 'script.ask.indopak.who' },
];

/** The scripts that a new user can choose from. Empty if there is no choice, or if it was made. */
export function scriptsToAsk(
  settings: Settings,
  listed: readonly { id: string }[] = scriptLayers(),
): readonly ScriptChoice[] {
  const choices = SCRIPTS.filter(({ id }) => listed.some((script) => script.id === id));
  return choices.length > 1 && needsScriptQuestion(settings) ? choices : [];
}
