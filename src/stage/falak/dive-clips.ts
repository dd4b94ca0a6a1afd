import { useEffect } from 'react';
import { clipCache, clipOrder } from '@/core/stage/falak/clips';
import { type FalakRender, falakClipUrl } from '@/core/stage/falak/render';
import { files } from '@/src/platform/files';
import { transfer } from '@/src/platform/transfer';
import { useView } from '@/src/state/use-view';
import type { StageModel } from '../use-stage';

const CLIP_MAX_BYTES = 16_000_000;
/** By then the phone has told whether it reduces motion, and if so no clip is played. */
const START_DELAY_MS = 1000;

export const clips = clipCache({
  files,
  download: async (url, to) => {
    const task = transfer(url, to, (received) => received > CLIP_MAX_BYTES && task.stop());
    const end = await task.end;
    if (end.is !== 'whole') throw new Error(end.why);
  },
});

/** Downloads the clips of a region while they are `wanted`, so that a dive needn't wait for its own. */
export function useClipDownloads(model: StageModel, render: FalakRender, folder: string, wanted: boolean) {
  const order = useView((now) => clipOrder(model.viewAt(now).context), [model]);
  useEffect(() => {
    if (!wanted) return;
    const fetch = () => clips.falakClipFetch(order.map((prayer) => falakClipUrl(render, prayer, folder)));
    const timer = setTimeout(fetch, START_DELAY_MS);
    return () => clearTimeout(timer);
  }, [wanted, order, render, folder]);
}
