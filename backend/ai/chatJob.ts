export interface ChatMessage {
  role: 'system' | 'user' | 'assistant';
  content: string;
}

export interface ChatJob {
  messages: ChatMessage[];
  /** What the app wants the text for; ordinary replies have none. */
  type?: string;
  /** The conversation that it belongs to. */
  cid?: string;
  /** Aborted once nobody waits for the answer any more. */
  signal?: AbortSignal;
}

/** How a job ends. */
export type JobResult =
  | { status: 'completed'; completion: string }
  /** The error is for the user, who otherwise reads that the server is in trouble. */
  | { status: 'failed'; error?: string }
  /** The warning names what the app should say about it, if anything. */
  | { status: 'rejected'; warning?: string };

export interface ChatModel {
  /** Rejects with what only this console is to say. */
  answer(job: ChatJob): Promise<JobResult>;
}
