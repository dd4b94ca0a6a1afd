import { log, logText } from './log';

/** A file that survives a crash, and the runtime's event for uncaught errors. */
export type CrashPort = {
  /** Null if there is no file. */
  read: () => string | null;
  write: (text: string) => void;
  remove: () => void;
  /** The runtime's own error handling still follows. */
  onUncaught: (notify: (error: unknown, fatal: boolean) => void) => void;
};

const STACK_LINES = 12;
const RECALLED_LENGTH = 4000;

/** Logs the crash of the last run, and from now on saves the next one. */
export function installCrashRecorder({ read, write, remove, onUncaught }: CrashPort): void {
  try {
    const record = read();
    if (record !== null) {
      remove();
      log('crash', record.slice(0, RECALLED_LENGTH));
    }
  } catch (error) {
    log('crash-read-error', error);
  }
  onUncaught((error, fatal) => {
    try {
      write(crashRecord(error, fatal));
    } catch {} // the error itself matters more than its record
  });
}

function crashRecord(error: unknown, fatal: boolean): string {
  const { message, stack = '' } = error instanceof Error ? error : {};
  const trace = stack.split('\n').slice(0, STACK_LINES).join('\n');
  return [`fatal=${fatal} ${message || error}`, trace, '--- log ---', logText()].join('\n');
}
