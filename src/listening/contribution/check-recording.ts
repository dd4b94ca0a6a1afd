import type { Recorder } from '@/core/listening/listener';
import type { StartResult } from '@/core/listening/listener-runner';
import type { Portion } from '@/core/quran/units';
import { createSharedState } from '@/src/state/shared-state';
import { t } from '@/src/state/texts';
import { contributor } from './contributor';
import { askRecordThisSession } from './questions';
import { ContributionRecorder } from './recorder';

/** Records the checks of one screen, each only if the user agrees to it. */
export function checkRecording() {
  let recorder: ContributionRecorder | null = null;
  const saved = createSharedState<string | null>(null);
  const take = () => {
    const taken = recorder;
    recorder = null;
    return taken;
  };
  return {
    isOn: () => recorder !== null,
    /** The id of the last check's recording, or null. */
    useSaved: saved.use,
    /** Asks the user, then calls `start`. Drops the recording if that doesn't begin to listen. */
    offer: async (range: Portion, start: (recorder: Recorder | null) => Promise<StartResult>) => {
      saved.set(null);
      const wish = contributor.armed() ? await askRecordThisSession({ t }) : 'skip';
      if (wish === 'take-back') contributor.setArmed(false);
      const offered = wish === 'record' ? new ContributionRecorder(range) : null;
      const began = await start(offered);
      if (began !== 'listening') offered?.discard();
      else if (offered) {
        recorder = offered;
        contributor.setArmed(false); // the user agreed to one recording
      }
      return began;
    },
    mark: (seconds: number) => recorder?.mark(seconds),
    /** Saves the recording, if there is one. */
    finish: async () => {
      const id = await take()?.finish();
      if (id) saved.set(id);
    },
    /** Deletes the recording to make room. Returns false if there is none. */
    giveUp: () => {
      const taken = take();
      taken?.giveUp();
      return taken !== null;
    },
  };
}
