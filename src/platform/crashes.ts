import type { CrashPort } from '@/core/document/crash';
import { files } from './files';

const FILE = 'documents/velmo-crash.log';

export const crashes = {
  read: () => files.readText(FILE),
  write: (text) => files.writeText(FILE, text),
  remove: () => files.remove(FILE),
  onUncaught: (notify) => {
    const react = ErrorUtils.getGlobalHandler();
    ErrorUtils.setGlobalHandler((error, fatal) => {
      notify(error, fatal === true);
      react(error, fatal);
    });
  },
} satisfies CrashPort;
