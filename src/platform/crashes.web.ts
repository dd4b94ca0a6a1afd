import type { CrashPort } from '@/core/document/crash';

const KEY = 'velmo-crash.log';

export const crashes = {
  read: () => localStorage.getItem(KEY),
  write: (text) => localStorage.setItem(KEY, text),
  remove: () => localStorage.removeItem(KEY),
  // A page continues after an error, so none is fatal.
  onUncaught: (notify) => addEventListener('error', ({ error, message }) => notify(error ?? message, false)),
} satisfies CrashPort;
