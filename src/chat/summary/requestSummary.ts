import { getAiJson } from '@/ai';
import type { ChatConfig } from '@/model';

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
