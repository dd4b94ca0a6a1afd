import { useState } from 'react';
import { log } from '@/core/document/log';
import type { I18n } from '@/core/text/i18n';
import { useOnChange } from '@/src/ui/use-on-change';

const RETRY_MS = 60_000;

/**
 * Runs the job whenever its key or the texts change, and again a minute after it has failed. Without a key it waits.
 */
export function useSync(event: string, key: unknown, i18n: I18n, job: () => Promise<unknown>) {
  const [failures, setFailures] = useState(0);
  useOnChange([event, key, i18n, failures], () => {
    if (key === null) return;
    let retry: ReturnType<typeof setTimeout> | undefined;
    let over = false;
    job().catch((error) => {
      log(event, error);
      if (!over) retry = setTimeout(() => setFailures((count) => count + 1), RETRY_MS);
    });
    return () => {
      over = true;
      clearTimeout(retry);
    };
  });
}
