import { log, logText } from './log';

/** The one file that outlives a crash, and the runtime's word of an error that nobody caught. */
export type CrashPort = {
  /** Null when there is no file. */
  read: () => string | null;
  write: (text: string) => void;
  remove: () => void;
  /** The runtime's own reaction follows in any case. */
  onUncaught: (notify: (error: unknown, fatal: boolean) => void) => void;
};

const STACK_LINES = 12;
const RECALLED_LENGTH = 4000;

/** Logs what the last run died of, and keeps what this one may die of. */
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
