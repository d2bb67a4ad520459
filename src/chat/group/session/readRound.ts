import { DEFAULT_MEMORY_COUNT, getSegmentedHistoryWindowLength, isBeingUnderstood } from '@/ai';
import { getGroupById } from '@/core/state';
import type { ChatGroup, GroupMember, LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { byPlace } from '../../session/inOrder';
import type { OpenChat } from '../../session/OpenChat';
import { buildGroupDirectorContext, type GroupContextMessage } from '../director';
import { buildGroupMemoryContext } from '../memories';
import { changeGroup } from '../records/changeGroup';
import { readGroupMembers } from '../records/readGroupMembers';

/** The group as long as its user can talk to it. */
export function getOpenGroup(groupId: string): ChatGroup | undefined {
  const group = getGroupById(groupId);
  return group?.deleted ? undefined : group;
}

/** All roles of the group were deleted, so that there is nobody to answer. */
export class EmptyGroupError extends Error {}

/** Who takes part. A group that came from the server learns it here, and keeps it. */
export async function findMembers(group: ChatGroup): Promise<GroupMember[]> {
  if (group.members.length > 0) return group.members;
  const found = await readGroupMembers(group);
  if (found?.length) {
    changeGroup(group.id, ({ members }) => (members.length > 0 ? {} : { members: found }));
  }
  const members = getGroupById(group.id)?.members ?? found ?? [];
  if (found && members.length === 0) throw new EmptyGroupError();
  return members;
}

/** The newest messages of the store, and those on screen that could not be stored. */
async function readNewest(chat: OpenChat): Promise<LocalMessage[]> {
  const { chatId } = chat;
  const count = shouldUseDatabase(chatId) ? await MessageRepository.getCount(chatId) : 0;
  const limit = getSegmentedHistoryWindowLength(count, DEFAULT_MEMORY_COUNT);
  const stored = limit > 0 ? await MessageRepository.getMessages(chatId, { limit }) : [];
  const ids = new Set(stored.map(({ id }) => id));
  const oldest = stored[0]?.createdAt ?? 0;
  const missing = chat.latest
    .getView()
    .messages.filter(({ id, createdAt }) => !ids.has(id) && createdAt > oldest);
  return [...stored, ...missing].sort(byPlace);
}

export interface RoundContext {
  context: GroupContextMessage[];
  /** The user's messages since somebody of the group last spoke. */
  askedIds: string[];
}

/** What the group knows when it answers. */
export async function readRoundContext(
  chat: OpenChat,
  group: ChatGroup,
  members: GroupMember[],
): Promise<RoundContext> {
  const messages = await readNewest(chat);
  const names = members.map(({ name }) => name);
  const lastAnswer = messages.findLastIndex(({ role }) => role === 'assistant');
  return {
    context: [
      ...buildGroupMemoryContext(group),
      ...buildGroupDirectorContext(messages, DEFAULT_MEMORY_COUNT, names),
    ],
    askedIds: messages
      .slice(lastAnswer + 1)
      .filter((message) => message.role === 'user' && !isBeingUnderstood(message))
      .map(({ id }) => id),
  };
}
