import { DEFAULT_REPLY_LANGUAGE_CODE, getAiJson } from '@/ai';
import { logger } from '@/core/diagnostics';
import type { ChatConfig, Contact, UserProfile } from '@/model';
import { MessageRepository } from '@/store';
import { formatRecentMessagesForOpening } from './formatRecentMessagesForOpening';
import { getCallOpeningPrompt } from './getCallOpeningPrompt';
import { sanitize } from './sanitize';

const DEFAULT_CALL_GREETING = '你好，我們開始聊天吧。';

/** Words that always fit, in the role's language. */
const GREETINGS: Readonly<Record<string, string>> = {
  [DEFAULT_REPLY_LANGUAGE_CODE]: DEFAULT_CALL_GREETING,
  zh: '你好，我们开始聊天吧。',
  en: 'Hello! I am glad you called.',
  ind: 'Halo! Senang kamu menelepon.',
  ko: '여보세요! 전화해 줘서 기뻐요.',
  ja: 'もしもし！電話をくれてうれしいです。',
  es: '¡Hola! Me alegra que llames.',
  fr: 'Allô ! Ça me fait plaisir que tu appelles.',
};

const getDefaultGreeting = ({ contact }: Call): string =>
  GREETINGS[contact?.languageCode ?? DEFAULT_REPLY_LANGUAGE_CODE] ?? DEFAULT_CALL_GREETING;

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
  const answer = await getAiJson(request, config, 'call_opening', { polling: POLLING });
  return sanitize(answer, contact?.name);
}

/** What the role says as it picks up. It never fails: there are words that always fit. */
export async function getCallOpeningLine(call: Call): Promise<string> {
  try {
    return (await makeOpeningLine(call)) || getDefaultGreeting(call);
  } catch (error) {
    logger.warning('[CallOpening] generate failed', error);
    return getDefaultGreeting(call);
  }
}
