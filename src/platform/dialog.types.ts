export type Question<Answer extends string> = {
  title: string;
  message?: string;
  /** Up to three, in reading order; `cancel` is what one presses to change nothing. */
  buttons: readonly { answer: Answer; label: string; role?: 'cancel' | 'destructive' }[];
};

/** Asks in a dialog over everything. The answer is null when it is left without pressing a button. */
export type Ask = <Answer extends string>(question: Question<Answer>) => Promise<Answer | null>;

export type Asked = Question<string> & { settle: (answer: string | null) => void };
