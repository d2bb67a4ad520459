import { z } from 'zod';
import { withoutThinking } from '@/model/content/withoutThinking';
import type { ChatJob, JobResult } from './chatJob';

interface ChatServer {
  url: string;
  key?: string;
  model?: string;
}

/** The app waits a minute, and goes on as often as its user wants, some five times. */
const longestAnswerMs = 5 * 60_000;

const replyShape = z.object({
  choices: z.array(z.object({ message: z.object({ content: z.string() }) })).min(1),
});

/** The app reads decisions strictly, and many models put a fence or a sentence around them. */
const withoutFrame = (answer: string): string =>
  answer.replace(/^[^{[]*(\{[^{]*"action"[^{]*\})[^{}]*$/, '$1');

export async function askChatServer(
  { url, key, model }: ChatServer,
  { messages, signal }: ChatJob,
): Promise<JobResult> {
  const address = /\/chat\/completions\/?$/.test(url)
    ? url
    : `${url.replace(/\/$/, '')}/chat/completions`;
  const response = await fetch(address, {
    method: 'POST',
    headers: {
      'content-type': 'application/json',
      ...(key && { authorization: `Bearer ${key}` }),
    },
    body: JSON.stringify({ model, messages }),
    signal: AbortSignal.any([AbortSignal.timeout(longestAnswerMs), ...(signal ? [signal] : [])]),
  });
  if (!response.ok) throw new Error(`The model answered ${response.status}.`);
  const reply = replyShape.parse(await response.json());
  const answer = reply.choices[0]?.message.content ?? '';
  return { status: 'completed', completion: withoutFrame(withoutThinking(answer.trim())) };
}
