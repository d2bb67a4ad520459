import { abortAllRunningTasksOfChat } from '@/core/events';
import { getGroupChatId } from '../records/updateGroup';

/**
 * Cancels all work in a group's chat, such as replies that the AI is writing. Call this before
 * deleting the group's messages, so that no new messages are added afterwards.
 */
export const cancelGroupRound = (groupId: string): void =>
  abortAllRunningTasksOfChat(getGroupChatId(groupId));
