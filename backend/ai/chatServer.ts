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

export async function askChatServer(
  { url, key, model }: ChatServer,
  { messages }: ChatJob,
): Promise<JobResult> {
  const address = /\/chat\/completions\/?$/.test(url)
    ? url
    : `${url.replace(/\/$/, '')}/chat/completions`;
  try {
    const response = await fetch(address, {
      method: 'POST',
      headers: {
        'content-type': 'application/json',
        ...(key && { authorization: `Bearer ${key}` }),
      },
      body: JSON.stringify({ model, messages }),
      signal: AbortSignal.timeout(longestAnswerMs),
    });
    if (!response.ok) return { status: 'failed', error: `The model answered ${response.status}.` };
    const reply = replyShape.parse(await response.json());
    return { status: 'completed', completion: reply.choices[0]?.message.content ?? '' };
  } catch {
    return { status: 'failed', error: 'The model cannot be reached.' };
  }
}
