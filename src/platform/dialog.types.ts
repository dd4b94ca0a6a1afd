export type Question<Answer extends string> = {
  title: string;
  message?: string;
  /** Up to three, in reading order. `cancel` changes nothing. */
  buttons: readonly { answer: Answer; label: string; role?: 'cancel' | 'destructive' }[];
};

/** Asks the user in a dialog. The answer is null if they close it without pressing a button. */
export type Ask = <Answer extends string>(question: Question<Answer>) => Promise<Answer | null>;

export type Asked = Question<string> & { settle: (answer: string | null) => void };
