import { z } from 'zod';
import type { ChatJob, JobResult } from './chatJob';

interface ChatServer {
  url: string;
  key?: string;
  model?: string;
}

/** The app waits a little longer than a minute. */
const longestAnswerMs = 60_000;

const replyShape = z.object({
  choices: z.array(z.object({ message: z.object({ content: z.string() }) })).min(1),
});

/** Some models think aloud before they answer, and nobody is to read that. */
function withoutReasoning(answer: string): string {
  const spoken = answer.replace(/<think>[^]*?<\/think>/g, '').trim();
  // Cut off while it was still thinking.
  if (spoken.startsWith('<think>')) return '';
  // Some chat templates write the opening tag themselves, so that only its end arrives.
  return /^[[{`]/.test(spoken) ? spoken : spoken.replace(/^[^]*<\/think>/, '').trim();
}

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
  return { status: 'completed', completion: withoutFrame(withoutReasoning(answer)) };
}
