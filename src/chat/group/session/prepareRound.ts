import { DEFAULT_MEMORY_COUNT, getSegmentedHistoryWindowLength, isMessageReadyForAi } from '@/ai';
import { UNREADABLE_REPLY_ERROR_TEXT } from '@/ai/pipeline/run/replyFailure';
import { getGroupById } from '@/core/state';
import type { ChatGroup, GroupMember, LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { compareMessagesByTime } from '../../session/sortMessagesByTime';
import type { ChatController } from '../../session/ChatController';
import { buildGroupDirectorContext, GroupReplyError } from '../director';
import { buildGroupMemoryContext, shouldExtractGroupMemoriesThisRound } from '../memories';
import { updateGroup } from '../records/updateGroup';
import { fetchGroupMembers } from '../records/fetchGroupMembers';
import type { GroupReplyAiInput } from '../rounds/types';
import { GREETING_PROMPT } from './greetingPrompt';
import type { UserMessageInGroupRequest } from './refusedMessages';

/** Thrown when all roles of a group have been deleted. */
export class EmptyGroupError extends Error {}

/**
 * Returns the group's members. If this device does not have them yet, fetches and stores them.
 * Rejects if the request fails or the group has no members.
 */
async function getOrFetchMembers(group: ChatGroup): Promise<GroupMember[]> {
  if (group.members.length > 0) return group.members;
  const fetched = await fetchGroupMembers(group);
  // During the request, the group's screen may have stored the members. If so, return the stored
  // members.
  const stored = getGroupById(group.id)?.members ?? [];
  if (stored.length > 0) return stored;
  // The request for the members has failed, and `fetchGroupMembers` has logged the reason. The user
  // sees the same error as for a reply without messages, with a button to try again.
  if (!fetched) throw new GroupReplyError('no_turns', UNREADABLE_REPLY_ERROR_TEXT);
  if (fetched.length === 0) throw new EmptyGroupError();
  updateGroup(group.id, { members: fetched });
  return fetched;
}

/**
 * Reads the newest stored messages, and adds messages on the screen that are not stored yet or could
 * not be stored. The result is sorted from old to new.
 */
async function readNewestMessages(chat: ChatController): Promise<LocalMessage[]> {
  const stored = await readNewestStoredMessages(chat.chatId);
  const storedIds = new Set(stored.map(({ id }) => id));
  const oldestTime = stored[0]?.createdAt ?? 0;
  const { messages } = chat.latest.getView();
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

/**
 * Returns the user's messages that the AI can read. If moderation refuses the request, the app uses
 * this list to find the messages to delete.
 */
function findQuestions(messages: LocalMessage[]): UserMessageInGroupRequest[] {
  const lastReplyIndex = messages.findLastIndex(({ role }) => role === 'assistant');
  return messages.flatMap((message, index) =>
    message.role === 'user' && isMessageReadyForAi(message)
      ? [{ id: message.id, hasLaterReply: index < lastReplyIndex }]
      : [],
  );
}

interface PreparedGroupRound {
  input: GroupReplyAiInput;
  /** The user's messages in `input`. */
  questions: UserMessageInGroupRequest[];
}

/** Returns the part of the input that is the same for replies and greetings. */
const getCommonGroupReplyInput = ({ id, cid, memorySyncEnabled }: ChatGroup) => ({
  // A group that exists only on this device has no `cid`, so use its local id.
  cid: cid || id,
  enableMemories: memorySyncEnabled === true,
});

/** Reads the messages and members for a reply to the user's newest messages. */
export async function prepareAiInputForGroupReply(
  chat: ChatController,
  group: ChatGroup,
): Promise<PreparedGroupRound> {
  const extractMemories = shouldExtractGroupMemoriesThisRound(group.interactionCount);
  const members = await getOrFetchMembers(group);
  const messages = await readNewestMessages(chat);
  const names = members.map(({ name }) => name);
  const context = [
    ...buildGroupMemoryContext(group),
    ...buildGroupDirectorContext(messages, DEFAULT_MEMORY_COUNT, names),
  ];
  return {
    input: { ...getCommonGroupReplyInput(group), members, context, extractMemories },
    questions: findQuestions(messages),
  };
}

/**
 * Prepares the AI's input for a new group, whose members greet each other before the user has
 * written anything.
 */
export async function prepareAiInputForMutualGreetings(
  group: ChatGroup,
): Promise<PreparedGroupRound> {
  const members = await getOrFetchMembers(group);
  const context = [GREETING_PROMPT];
  return {
    input: { ...getCommonGroupReplyInput(group), members, context, extractMemories: false },
    questions: [],
  };
}
