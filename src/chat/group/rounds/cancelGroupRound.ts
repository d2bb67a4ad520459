import { abortChat } from '@/core/events';
import { getGroupChatId } from '../records/changeGroup';

/**
 * Cancels everything that is in progress in a group's chat, such as replies of its members. Call it
 * before the group's messages are deleted, or new ones may follow.
 */
export const cancelGroupRound = (groupId: string): void => abortChat(getGroupChatId(groupId));
