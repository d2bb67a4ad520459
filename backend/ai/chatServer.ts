import { z } from 'zod';
import { removeThinking } from '@/model/content/removeThinking';
import type { ChatJob, JobResult } from './chatJob';

interface ChatServer {
  url: string;
  key?: string;
  model?: string;
}

/** The app waits a minute for a reply, and users can extend that, usually up to five times. */
const RESPONSE_TIMEOUT_MS = 5 * 60_000;

const responseSchema = z.object({
  choices: z.array(z.object({ message: z.object({ content: z.string() }) })).min(1),
});

/**
 * Removes the code fence or sentences that many models write around a decision. The app accepts
 * decisions only as plain JSON.
 */
const unwrapDecision = (answer: string): string =>
  answer.replace(/^[^{[]*(\{[^{]*"action"[^{]*\})[^{}]*$/, '$1');

const getCompletionsUrl = (url: string): string =>
  /\/chat\/completions\/?$/.test(url) ? url : `${url.replace(/\/$/, '')}/chat/completions`;

/** Asks a chat-completions server. Rejects if it fails, takes too long or answers otherwise. */
export async function askChatServer(
  { url, key, model }: ChatServer,
  { messages, signal }: ChatJob,
): Promise<JobResult> {
  const headers = new Headers({ 'content-type': 'application/json' });
  if (key) headers.set('authorization', `Bearer ${key}`);
  const timeout = AbortSignal.timeout(RESPONSE_TIMEOUT_MS);
  const response = await fetch(getCompletionsUrl(url), {
    method: 'POST',
    headers,
    body: JSON.stringify({ model, messages }),
    signal: signal ? AbortSignal.any([timeout, signal]) : timeout,
  });
  if (!response.ok) throw new Error(`The model answered ${response.status}.`);
  const { choices } = responseSchema.parse(await response.json());
  const answer = choices[0]?.message.content ?? '';
  return { status: 'completed', completion: unwrapDecision(removeThinking(answer.trim())) };
}
