import type { LocalMessage, UserRecalledMessageAction } from '@/model';
import { MESSAGE_RECALL_SEEN_PROBABILITY } from '../../recall/userRecall';

/*
 * When the user recalls a message before the role has read it, the role's replies to that message
 * are deleted, too.
 */

type RecallState = UserRecalledMessageAction['recallState'];

/** The messages of a reply that are still appearing. */
interface PendingBatch {
  /** The user's message that the reply answers. */
  triggerUserMessageId: string;
  messageIds: string[];
}

const isFromUser = ({ role }: LocalMessage): boolean => role === 'user';

/** Returns the ids of the role's messages between a message of the user and the user's next one. */
export function getAssistantMessageIdsAfterUserMessage(
  messages: readonly LocalMessage[],
  userMessageId: string,
): string[] {
  const start = messages.findIndex(({ id }) => id === userMessageId);
  if (start === -1) return [];
  const later = messages.slice(start + 1);
  const next = later.findIndex(isFromUser);
  return later
    .slice(0, next === -1 ? undefined : next)
    .filter(({ role }) => role === 'assistant')
    .map(({ id }) => id);
}

/**
 * Returns the ids of the role's replies to a message: those that name it as their question. If
 * there are none and it is the user's last message, returns what follows it.
 */
export function getAssistantMessageIdsToDiscardOnRecall(
  messages: readonly LocalMessage[],
  userMessageId: string,
): string[] {
  const tagged = messages.filter(
    ({ role, replyToUserMessageId }) =>
      role === 'assistant' && replyToUserMessageId === userMessageId,
  );
  if (tagged.length > 0) return tagged.map(({ id }) => id);
  return messages.findLast(isFromUser)?.id === userMessageId
    ? getAssistantMessageIdsAfterUserMessage(messages, userMessageId)
    : [];
}

export const getVisibleLinkedAssistantIds = (
  messages: readonly LocalMessage[],
  ids: readonly string[],
): string[] => {
  const shown = new Set(messages.map(({ id }) => id));
  return ids.filter((id) => shown.has(id));
};

/**
 * Decides at random whether the role had read a message that the user recalls. If the user has sent
 * another message since, the role had.
 */
export function resolveUserRecallState(
  messages: readonly LocalMessage[],
  userMessageId: string,
  random: () => number = Math.random,
) {
  const position = messages.findIndex(({ id }) => id === userMessageId);
  const isFollowed = position !== -1 && messages.slice(position + 1).some(isFromUser);
  const isSeen = isFollowed || random() < MESSAGE_RECALL_SEEN_PROBABILITY;
  const linkedAssistantIds = getAssistantMessageIdsToDiscardOnRecall(messages, userMessageId);
  return {
    recallState: (isSeen ? 'seen' : 'unseen') satisfies RecallState as RecallState,
    linkedAssistantIds,
    visibleLinkedAssistantIds: getVisibleLinkedAssistantIds(messages, linkedAssistantIds),
  };
}

/** Returns the ids of the replies to a message, including those that are still to appear. */
export const mergeLinkedAssistantIdsForRecall = (
  messages: readonly LocalMessage[],
  userMessageId: string,
  pendingBatch?: PendingBatch | null,
): string[] => {
  const pending =
    pendingBatch?.triggerUserMessageId === userMessageId ? pendingBatch.messageIds : [];
  return [
    ...new Set([...getAssistantMessageIdsToDiscardOnRecall(messages, userMessageId), ...pending]),
  ];
};

/** Returns the ids of the replies to delete. Replies to a message that the role had read stay. */
export const getAssistantIdsToDiscardOnUserRecall = ({
  messages,
  userMessageId,
  recallState,
  pendingBatch,
}: {
  messages: readonly LocalMessage[];
  userMessageId: string;
  recallState: RecallState;
  pendingBatch?: PendingBatch | null;
}): string[] =>
  recallState === 'seen'
    ? []
    : mergeLinkedAssistantIdsForRecall(messages, userMessageId, pendingBatch);

/** Whether replies that are still appearing are stopped. */
export const shouldClearPendingDisplayOnUserRecall = (recallState: RecallState): boolean =>
  recallState === 'unseen';
