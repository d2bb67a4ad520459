import { DEFAULT_MEMORY_COUNT, getSegmentedHistoryWindowLength, isBeingRecognized } from '@/ai';
import { getGroupById } from '@/core/state';
import type { ChatGroup, GroupMember, LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { compareMessages } from '../../session/sortMessages';
import type { OpenChat } from '../../session/OpenChat';
import { buildGroupDirectorContext } from '../director';
import { buildGroupMemoryContext, shouldExtractGroupMemoriesThisRound } from '../memories';
import { changeGroup } from '../records/changeGroup';
import { fetchGroupMembers } from '../records/fetchGroupMembers';
import type { GroupRoundInput } from '../rounds/types';
import { GREETING_PROMPT } from './greetingPrompt';

/** Thrown when all roles of a group have been deleted. */
export class EmptyGroupError extends Error {}

/**
 * Returns the group's members. If this device does not have them yet, fetches and stores them. If
 * the request fails, resolves to an empty list: the round then fails before it costs money, and the
 * user can try again. Rejects if the group has no members.
 */
async function getOrFetchMembers(group: ChatGroup): Promise<GroupMember[]> {
  if (group.members.length > 0) return group.members;
  const fetched = await fetchGroupMembers(group);
  if (fetched?.length) {
    changeGroup(group.id, ({ members }) => (members.length > 0 ? {} : { members: fetched }));
  }
  const members = getGroupById(group.id)?.members ?? fetched ?? [];
  if (fetched && members.length === 0) throw new EmptyGroupError();
  return members;
}

/**
 * Reads the newest stored messages, and adds messages that the screen shows although they could not
 * be stored.
 */
async function readNewestMessages(chat: OpenChat): Promise<LocalMessage[]> {
  const { chatId } = chat;
  const count = shouldUseDatabase(chatId) ? await MessageRepository.getCount(chatId) : 0;
  const limit = getSegmentedHistoryWindowLength(count, DEFAULT_MEMORY_COUNT);
  const stored = limit > 0 ? await MessageRepository.getMessages(chatId, { limit }) : [];
  const storedIds = new Set(stored.map(({ id }) => id));
  const oldestTime = stored[0]?.createdAt ?? 0;
  const { messages } = chat.latest.getView();
  const unstored = messages.filter(
    ({ id, createdAt }) => !storedIds.has(id) && createdAt > oldestTime,
  );
  return [...stored, ...unstored].sort(compareMessages);
}

/** The input for a round, and the messages to which it replies. */
export interface RoundRequestInput extends GroupRoundInput {
  /** Ids of the user's messages since the last message of a member. */
  askedIds: string[];
}

/** Returns the part of the input that is the same for replies and greetings. */
const getCommonRoundInput = ({ id, cid, memorySyncEnabled }: ChatGroup) => ({
  cid: cid || id,
  enableMemories: memorySyncEnabled === true,
});

/** Reads the input for a reply to the user's newest messages. */
export async function readReplyInput(chat: OpenChat, group: ChatGroup): Promise<RoundRequestInput> {
  const groupInput = getCommonRoundInput(group);
  const extractMemories =
    groupInput.enableMemories && shouldExtractGroupMemoriesThisRound(group.interactionCount);
  const members = await getOrFetchMembers(group);
  const messages = await readNewestMessages(chat);
  const names = members.map(({ name }) => name);
  const lastReplyIndex = messages.findLastIndex(({ role }) => role === 'assistant');
  return {
    ...groupInput,
    members,
    context: [
      ...buildGroupMemoryContext(group),
      ...buildGroupDirectorContext(messages, DEFAULT_MEMORY_COUNT, names),
    ],
    extractMemories,
    askedIds: messages
      .slice(lastReplyIndex + 1)
      .filter((message) => message.role === 'user' && !isBeingRecognized(message))
      .map(({ id }) => id),
  };
}

/** Reads the input for a round in which the members of a new group greet each other. */
export async function readGreetingInput(group: ChatGroup): Promise<RoundRequestInput> {
  return {
    ...getCommonRoundInput(group),
    members: await getOrFetchMembers(group),
    context: [GREETING_PROMPT],
    extractMemories: false,
    askedIds: [],
  };
}
