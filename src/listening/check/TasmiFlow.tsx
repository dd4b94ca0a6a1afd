import { useEffect, useEffectEvent } from 'react';
import { useLayers } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { Ended, type NextAction } from './Ended';
import { FindPlace } from './FindPlace';
import { Ready } from './Ready';
import { Running } from './Running';
import type { Check } from './use-check';

type Props = {
  flow: Check;
  /** Starts with any recitation, and finds its place first. */
  finding?: boolean;
  next?: NextAction | null;
  onDone?: () => void;
  onDark?: (dark: boolean) => void;
};

/** A recitation check, from its first button to its report. */
export function TasmiFlow({ flow, finding = false, next, onDone, onDark }: Props) {
  useLayers(['ar', 'ar-madinah']);
  const { phase, report, recite, range } = flow;
  const isFinding = finding && !flow.placeFound;

  // Loads the surah's sound early, so that the first help isn't late.
  const speaks = settings.use(({ hifz }) => hifz.talqin) && !isFinding;
  const prepare = useEffectEvent(() => recite.prepare(range.surah));
  useEffect(() => {
    if (speaks) prepare();
  }, [speaks]);

  if (report) return <Ended {...{ flow, report, next, onDone }} />;
  if (isFinding) return <FindPlace flow={flow} />;
  return phase === 'listening' ? <Running flow={flow} onDark={onDark} /> : <Ready flow={flow} />;
}
