import { DEFAULT_MEMORY_COUNT, getSegmentedHistoryWindowLength, isMessageReadyForAi } from '@/ai';
import type { ChatGroup, LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { compareMessagesByTime } from '../../session/sortMessagesByTime';
import type { ChatController } from '../../session/ChatController';
import { buildGroupDirectorContext } from '../director';
import { buildGroupMemoryContext, shouldExtractGroupMemoriesThisRound } from '../memories';
import type { GroupRoundInput } from '../rounds/types';
import { getOrFetchMembers } from './getOrFetchMembers';
import { GREETING_PROMPT } from './greetingPrompt';
import type { UserMessageInGroupRequest } from './refusedMessages';

interface PreparedReplyRequest {
  input: GroupRoundInput;
  /** The user's messages in `input`, which moderation may refuse. */
  userMessages: UserMessageInGroupRequest[];
}

/** The part of the input that is the same for replies and greetings. */
const getCommonInput = ({ id, cid, memorySyncEnabled }: ChatGroup) => ({
  // A group that exists only on this device has no `cid`, so use its local id.
  cid: cid || id,
  enableMemories: memorySyncEnabled === true,
});

/** Reads the messages and members for a reply to the user's newest messages. */
export async function prepareReplyRequest(
  group: ChatGroup,
  chat: ChatController,
): Promise<PreparedReplyRequest> {
  const members = await getOrFetchMembers(group);
  const messages = await readNewestMessages(chat);
  const names = members.map(({ name }) => name);
  const context = [
    ...buildGroupMemoryContext(group),
    ...buildGroupDirectorContext(messages, DEFAULT_MEMORY_COUNT, names),
  ];
  const extractMemories = shouldExtractGroupMemoriesThisRound(group.interactionCount);
  return {
    input: { ...getCommonInput(group), members, context, extractMemories },
    userMessages: findUserMessages(messages),
  };
}

/** Reads the members of a new group, who greet each other before the user has written anything. */
export async function prepareGreetingRequest(group: ChatGroup): Promise<PreparedReplyRequest> {
  const members = await getOrFetchMembers(group);
  const context = [GREETING_PROMPT];
  return {
    input: { ...getCommonInput(group), members, context, extractMemories: false },
    userMessages: [],
  };
}

/**
 * Reads the newest stored messages, and adds messages on the screen that are not stored yet or could
 * not be stored. The result is sorted from old to new.
 */
async function readNewestMessages(chat: ChatController): Promise<LocalMessage[]> {
  const stored = await readNewestStoredMessages(chat.chatId);
  const storedIds = new Set(stored.map(({ id }) => id));
  const oldestTime = stored[0]?.createdAt ?? 0;
  const { messages } = chat.topmost.getView();
  const unstored = messages.filter(
    ({ id, createdAt }) => !storedIds.has(id) && createdAt > oldestTime,
  );
  return [...stored, ...unstored].sort(compareMessagesByTime);
}

/** Reads the stored messages for the AI's prompt, sorted from old to new. */
async function readNewestStoredMessages(chatId: string): Promise<LocalMessage[]> {
  if (!shouldUseDatabase(chatId)) return [];
  const count = await MessageRepository.getCount(chatId);
  const limit = getSegmentedHistoryWindowLength(count, DEFAULT_MEMORY_COUNT);
  return MessageRepository.getMessages(chatId, { limit });
}

/** Finds the user's messages that the AI can read. */
function findUserMessages(messages: LocalMessage[]): UserMessageInGroupRequest[] {
  const lastReplyIndex = messages.findLastIndex(({ role }) => role === 'assistant');
  return messages.flatMap((message, index) =>
    message.role === 'user' && isMessageReadyForAi(message)
      ? [{ id: message.id, hasLaterReply: index < lastReplyIndex }]
      : [],
  );
}
