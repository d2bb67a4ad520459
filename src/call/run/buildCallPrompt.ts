import { getReplyLanguageName, resolvePromptMemoryList } from '@/ai';
import { MessageRepository } from '@/store';
import { formatMessageContent, getCallSystemPrompt } from '../prompts';
import type { AiConversationStartRequest } from '../session';
import type { CallInputs } from './types';

const HISTORY_LENGTH = 10;

/** All that the role's agent is told before a call: who it is, and what was written last. */
export async function buildCallPrompt({
  contact,
  profile,
  moments,
}: CallInputs): Promise<AiConversationStartRequest['llmConfig']> {
  const [memoryList, history] = await Promise.all([
    resolvePromptMemoryList(contact),
    contact ? MessageRepository.getMessages(contact.id, { limit: HISTORY_LENGTH }) : [],
  ]);
  const ids = { peerId: profile?.id };
  const userMessages = history
    .map((message) => ({ role: message.role, content: formatMessageContent(message, ids) }))
    .filter(({ content }) => content);
  if (contact?.languageCode) {
    const language = getReplyLanguageName(contact.languageCode);
    userMessages.push({ role: 'user', content: `再次提醒，必須使用${language}回覆` });
  }
  const caller = contact && { ...contact, memoryList: memoryList ?? contact.memoryList };
  return { systemPrompt: getCallSystemPrompt({ contact: caller, profile, moments }), userMessages };
}
