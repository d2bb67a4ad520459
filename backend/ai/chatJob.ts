export interface ChatMessage {
  role: 'system' | 'user' | 'assistant';
  content: string;
}

export interface ChatJob {
  messages: ChatMessage[];
  /** The purpose of the text. Ordinary replies have no type. */
  type?: string;
  /** The id of the conversation that the job belongs to. */
  cid?: string;
  /** Aborted when the result is no longer needed. */
  signal?: AbortSignal;
}

/** The result of a job. */
export type JobResult =
  | { status: 'completed'; completion: string }
  /**
   * `error` is shown to the user. Without it, the app shows a general message about server errors.
   */
  | { status: 'failed'; error?: string }
  /** `warning` selects the message that the app shows, if there is one. */
  | { status: 'rejected'; warning?: string };

export interface ChatModel {
  /** Rejects if the model cannot be reached. The error is for the log, not for the user. */
  answer(job: ChatJob): Promise<JobResult>;
  /** Called when the messages of a conversation are deleted. Models without a memory omit it. */
  deleteHistory?(cid: string): void;
}
