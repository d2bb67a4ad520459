import { getReplyLanguageName, resolvePromptMemoryList } from '@/ai';
import { MessageRepository } from '@/store';
import { formatMessageContent, getCallSystemPrompt } from '../prompts';
import type { AiConversationStartRequest } from '../session';
import type { VoiceCallOptions } from './types';

const MAX_HISTORY_MESSAGES = 10;

/** Builds the AI agent's prompt: who the role is, and the newest messages of the chat. */
export async function buildCallPrompt({
  contact,
  profile,
  moments,
}: VoiceCallOptions): Promise<AiConversationStartRequest['llmConfig']> {
  const [memoryList, history] = await Promise.all([
    resolvePromptMemoryList(contact),
    contact ? MessageRepository.getMessages(contact.id, { limit: MAX_HISTORY_MESSAGES }) : [],
  ]);
  const userMessages = history
    .map((message) => ({
      role: message.role,
      content: formatMessageContent(message, { peerId: profile?.id }),
    }))
    .filter(({ content }) => content);
  if (contact?.languageCode) {
    const language = getReplyLanguageName(contact.languageCode);
    userMessages.push({ role: 'user', content: `再次提醒，必須使用${language}回覆` });
  }
  const role = contact && { ...contact, memoryList: memoryList ?? contact.memoryList };
  return { systemPrompt: getCallSystemPrompt({ contact: role, profile, moments }), userMessages };
}
