export type DialogOptions<Answer extends string> = {
  title: string;
  message?: string;
  /** Up to three, in reading order. `cancel` changes nothing. */
  buttons: readonly { answer: Answer; label: string; role?: 'cancel' | 'destructive' }[];
};

/** Asks the user in a dialog. The answer is null if they close it without pressing a button. */
export type ShowDialog = <Answer extends string>(question: DialogOptions<Answer>) => Promise<Answer | null>;

export type OpenDialog = DialogOptions<string> & { settle: (answer: string | null) => void };
