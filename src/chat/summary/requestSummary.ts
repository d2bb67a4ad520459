import { getAiJson } from '@/ai';
import type { ChatConfig } from '@/model';

/** Has the AI summarize a transcript. Rejects if the request fails. */
export const requestSummary = (
  prompt: string,
  transcript: string,
  config: Pick<ChatConfig, 'routingKey'>,
): Promise<string> =>
  // Despite its name, `getAiJson` returns any text. The summary is plain text.
  getAiJson(
    [
      { role: 'system', content: prompt },
      { role: 'user', content: transcript },
    ],
    config,
    'summary',
  );
