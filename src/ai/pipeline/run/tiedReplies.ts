import type { LocalMessage, UserRecalledMessageAction } from '@/model';
import { MESSAGE_RECALL_SEEN_PROBABILITY } from '../../recall/userRecall';

/*
 * A message that is taken back before the role has read it takes the role's replies to it along.
 */

type RecallState = UserRecalledMessageAction['recallState'];

/** Messages of one reply that are being shown. */
interface PendingBatch {
  /** The user's message that they answer. */
  triggerUserMessageId: string;
  messageIds: string[];
}

const isOfUser = ({ role }: LocalMessage): boolean => role === 'user';

/** What the role said between this message of the user and the next. */
export function getAssistantMessageIdsAfterUserMessage(
  messages: readonly LocalMessage[],
  userMessageId: string,
): string[] {
  const start = messages.findIndex(({ id }) => id === userMessageId);
  if (start === -1) return [];
  const later = messages.slice(start + 1);
  const next = later.findIndex(isOfUser);
  return later
    .slice(0, next === -1 ? undefined : next)
    .filter(({ role }) => role === 'assistant')
    .map(({ id }) => id);
}

/** The role's replies to a message: those that say so, or else what follows the last message. */
export function getAssistantMessageIdsToDiscardOnRecall(
  messages: readonly LocalMessage[],
  userMessageId: string,
): string[] {
  const tagged = messages.filter(
    ({ role, replyToUserMessageId }) =>
      role === 'assistant' && replyToUserMessageId === userMessageId,
  );
  if (tagged.length > 0) return tagged.map(({ id }) => id);
  return messages.findLast(isOfUser)?.id === userMessageId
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
 * Whether the role had read the message, which is drawn once, when the message is taken back. Who
 * has written on since was read.
 */
export function resolveUserRecallState(
  messages: readonly LocalMessage[],
  userMessageId: string,
  random: () => number = Math.random,
) {
  const position = messages.findIndex(({ id }) => id === userMessageId);
  const isFollowed = position !== -1 && messages.slice(position + 1).some(isOfUser);
  const isSeen = isFollowed || random() < MESSAGE_RECALL_SEEN_PROBABILITY;
  const linkedAssistantIds = getAssistantMessageIdsToDiscardOnRecall(messages, userMessageId);
  return {
    recallState: (isSeen ? 'seen' : 'unseen') satisfies RecallState as RecallState,
    linkedAssistantIds,
    visibleLinkedAssistantIds: getVisibleLinkedAssistantIds(messages, linkedAssistantIds),
  };
}

/** The replies to a message, with those that are still to be shown. */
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

/** What goes with the message. Replies to a message that the role has read stay. */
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

/** Whether the bubbles of a reply that are still to come go too. */
export const shouldClearPendingDisplayOnUserRecall = (recallState: RecallState): boolean =>
  recallState === 'unseen';
