export interface PromptMessage {
  role: 'system' | 'user' | 'assistant';
  content: string;
}

export interface AiTextJob {
  messages: PromptMessage[];
  /** The purpose of the job, such as "summary". Undefined for ordinary replies. */
  type?: string;
  /** The id of the conversation that the job belongs to. */
  cid?: string;
  /** Aborted when the result is no longer needed. */
  signal?: AbortSignal;
}

export type AiJobResult =
  | { status: 'completed'; completion: string }
  /**
   * `error` is the message for the user. Without this message, the app shows a general server
   * error.
   */
  | { status: 'failed'; error?: string }
  /** `warning` is an optional code. The app shows the message that belongs to the code. */
  | { status: 'rejected'; warning?: string };

export interface ChatModel {
  /**
   * Completes a job. Rejects if the model cannot be reached. The error is only logged, not shown to
   * the user.
   */
  answer(job: AiTextJob): Promise<AiJobResult>;
  /** Deletes the model's memory of a conversation. Models without a memory omit this method. */
  deleteHistory?(cid: string): void;
}
