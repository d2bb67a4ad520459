import { getAiJson } from '@/ai';
import { logger } from '@/core/diagnostics';
import type { ChatConfig, Contact, UserProfile } from '@/model';
import { MessageRepository } from '@/store';
import { formatRecentMessagesForOpening } from './formatRecentMessagesForOpening';
import { getCallOpeningPrompt } from './getCallOpeningPrompt';
import { sanitize } from './sanitize';

export const DEFAULT_CALL_GREETING = '你好，我們開始聊天吧。';

const HISTORY_LENGTH = 20;

/** The phone rings until the line is there, so nobody waits longer than the model. */
const POLLING = { initialDelay: 1000, interval: 1000 };

interface Call {
  chatId?: string;
  contact?: Contact;
  profile?: UserProfile;
  config: ChatConfig;
}

async function makeOpeningLine({ chatId, contact, profile, config }: Call): Promise<string> {
  if (!chatId) return '';
  const messages = await MessageRepository.getMessages(chatId, { limit: HISTORY_LENGTH });
  const chat = formatRecentMessagesForOpening(messages, {
    selfName: contact?.name,
    peerName: profile?.name,
    peerId: profile?.id,
  });
  if (!chat.trim()) return '';
  const request = [
    { role: 'system', content: getCallOpeningPrompt({ contact, profile }) },
    { role: 'user', content: chat },
  ] as const;
  return sanitize(await getAiJson(request, config, 'call_opening', { polling: POLLING }));
}

/** What the role says as it picks up. It never fails: there are words that always fit. */
export async function getCallOpeningLine(call: Call): Promise<string> {
  try {
    return (await makeOpeningLine(call)) || DEFAULT_CALL_GREETING;
  } catch (error) {
    logger.warning('[CallOpening] generate failed', error);
    return DEFAULT_CALL_GREETING;
  }
}
