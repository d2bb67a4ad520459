import { DEFAULT_REPLY_LANGUAGE_CODE, getAiJson } from '@/ai';
import { removeSpeakerName } from '@/ai/reply/removeSpeakerName';
import { logger } from '@/core/diagnostics';
import type { ChatConfig, Contact, UserProfile } from '@/model';
import { MessageRepository } from '@/store';
import { formatRecentMessagesForOpening } from './formatRecentMessagesForOpening';
import { getCallOpeningPrompt } from './getCallOpeningPrompt';

const DEFAULT_CALL_GREETING = '你好，我們開始聊天吧。';

/** Default greetings by the role's language. */
const OPENING_LINES_BY_LANGUAGE: Readonly<Record<string, string>> = {
  [DEFAULT_REPLY_LANGUAGE_CODE]: DEFAULT_CALL_GREETING,
  zh: '你好，我们开始聊天吧。',
  en: 'Hello! I am glad you called.',
  ind: 'Halo! Senang kamu menelepon.',
  ko: '여보세요! 전화해 줘서 기뻐요.',
  ja: 'もしもし！電話をくれてうれしいです。',
  es: '¡Hola! Me alegra que llames.',
  fr: 'Allô ! Ça me fait plaisir que tu appelles.',
};

const MAX_HISTORY_MESSAGES = 20;

/**
 * How often to ask the server for the greeting, in milliseconds. The interval is short, because the
 * call rings until the greeting is ready.
 */
const OPENING_LINE_POLLING_DELAYS = { initialDelay: 1000, interval: 1000 };

interface OpeningLineInput {
  chatId?: string;
  contact?: Contact;
  profile?: UserProfile;
  config: ChatConfig;
}

/**
 * Asks a model for the role's greeting at the beginning of a call, based on the chat. Resolves to a
 * default greeting if there is no chat yet or the model fails. Never rejects.
 */
export async function getCallOpeningLine(call: OpeningLineInput): Promise<string> {
  let openingLine = '';
  try {
    openingLine = await requestOpeningLine(call);
  } catch (error) {
    logger.warning('[CallOpening] generate failed', error);
  }
  return openingLine || getDefaultOpeningLine(call.contact);
}

function getDefaultOpeningLine(contact?: Contact): string {
  const languageCode = contact?.languageCode ?? DEFAULT_REPLY_LANGUAGE_CODE;
  return OPENING_LINES_BY_LANGUAGE[languageCode] ?? DEFAULT_CALL_GREETING;
}

/**
 * Requests the greeting from a model. Resolves to '' if the chat has no messages that a call can
 * mention. Rejects if the model fails.
 */
async function requestOpeningLine(call: OpeningLineInput): Promise<string> {
  const { chatId, contact, profile, config } = call;
  if (!chatId) return '';
  const messages = await MessageRepository.getMessages(chatId, { limit: MAX_HISTORY_MESSAGES });
  // The model plays the role, so the role is "self", and the user is the peer.
  const history = formatRecentMessagesForOpening(messages, {
    selfName: contact?.name,
    peerName: profile?.name,
    peerId: profile?.id,
  });
  if (!history.trim()) return '';
  const request = [
    { role: 'system', content: getCallOpeningPrompt({ contact, profile }) },
    { role: 'user', content: history },
  ] as const;
  // Despite its name, `getAiJson` returns plain text here, because the prompt asks for plain text.
  const response = await getAiJson(request, config, 'call_opening', {
    polling: OPENING_LINE_POLLING_DELAYS,
  });
  return extractSpokenText(response, contact?.name);
}

const QUOTE_MARKS = '"\'`“”‘’「」『』';
const STAGE_DIRECTIONS_PATTERN = /（[^（）]*）|\([^()]*\)|【[^【】]*】|\[[^[\]]*\]/g;

/** Removes what is not spoken: stage directions, outer quotation marks and the role's name. */
function extractSpokenText(response: string, roleName = ''): string {
  const unquoted = removeOuterQuoteMarks(response.replace(STAGE_DIRECTIONS_PATTERN, ''));
  return removeOuterQuoteMarks(removeSpeakerName(unquoted, roleName));
}

function removeOuterQuoteMarks(text: string): string {
  const characters = [...text.trim()];
  const isOther = (character: string) => !QUOTE_MARKS.includes(character);
  const start = characters.findIndex(isOther);
  const end = characters.findLastIndex(isOther) + 1;
  return characters.slice(start, end).join('').trim();
}
