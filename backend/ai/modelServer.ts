import { z } from 'zod';
import { removeThinking } from '@/model/content/removeThinking';
import type { AiJobResult, AiTextJob } from './chatJob';

interface ModelServerOptions {
  url: string;
  key?: string;
  model?: string;
}

/**
 * Timeout for the model's response. It is longer than the app's timeout of about one minute: if the
 * user tries again after that minute, the app waits for the same response.
 */
const RESPONSE_TIMEOUT_MS = 5 * 60_000;

const responseSchema = z.object({
  choices: z.array(z.object({ message: z.object({ content: z.string() }) })).min(1),
});

/**
 * Many models write a code fence or a comment around the JSON of a role's decision, such as
 * `{"action":"accept"}` for a gift of money. Removes these additions, because the app accepts only
 * plain JSON.
 */
const extractDecisionJson = (answer: string): string =>
  answer.replace(/^[^{[]*(\{[^{]*"action"[^{]*\})[^{}]*$/, '$1');

const getCompletionsUrl = (url: string): string =>
  /\/chat\/completions\/?$/.test(url) ? url : `${url.replace(/\/$/, '')}/chat/completions`;

/**
 * Sends a request to a chat-completions server. Rejects on errors, timeouts and unexpected
 * responses.
 */
export async function askModelServer(
  { url, key, model }: ModelServerOptions,
  { messages, signal }: AiTextJob,
): Promise<AiJobResult> {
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
  return { status: 'completed', completion: extractDecisionJson(removeThinking(answer.trim())) };
}
