import type { LocalMessage, MessageRecalledByUser } from '@/model';
import { MESSAGE_RECALL_SEEN_PROBABILITY } from '../../recall/userRecall';

/*
 * When the user recalls a message before the role has read it, the app also deletes the role's
 * replies to that message.
 */

type MessageSeenStateBeforeRecall = MessageRecalledByUser['recallState'];

/** A reply whose messages are still appearing in the chat, one by one. */
interface PartlyShownReply {
  triggerUserMessageId: string;
  messageIds: string[];
}

const isUserMessage = ({ role }: LocalMessage): boolean => role === 'user';

/** Returns the ids of the role's messages between one of the user's messages and the next one. */
export function getAssistantMessageIdsAfterUserMessage(
  messages: readonly LocalMessage[],
  userMessageId: string,
): string[] {
  const start = messages.findIndex(({ id }) => id === userMessageId);
  if (start === -1) return [];
  const later = messages.slice(start + 1);
  const next = later.findIndex(isUserMessage);
  return later
    .slice(0, next === -1 ? undefined : next)
    .filter(({ role }) => role === 'assistant')
    .map(({ id }) => id);
}

/**
 * Returns the ids of the role's replies to a message that the user recalls. Replies from the
 * database do not contain `replyToUserMessageId`, so they are recognised by their position.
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
  return messages.findLast(isUserMessage)?.id === userMessageId
    ? getAssistantMessageIdsAfterUserMessage(messages, userMessageId)
    : [];
}

/**
 * Filters the ids of the role's replies to a recalled message: keeps those that `messages`
 * contains.
 */
export const getVisibleLinkedAssistantIds = (
  messages: readonly LocalMessage[],
  ids: readonly string[],
): string[] => {
  const shown = new Set(messages.map(({ id }) => id));
  return ids.filter((id) => shown.has(id));
};

/**
 * Decides at random whether the role had read a message before the user recalled it. If another
 * message of the user follows in `messages`, the recalled message always counts as read.
 */
export function resolveUserRecallState(
  messages: readonly LocalMessage[],
  userMessageId: string,
  random: () => number = Math.random,
) {
  const position = messages.findIndex(({ id }) => id === userMessageId);
  const isFollowed = position !== -1 && messages.slice(position + 1).some(isUserMessage);
  const isSeen = isFollowed || random() < MESSAGE_RECALL_SEEN_PROBABILITY;
  const linkedAssistantIds = getAssistantMessageIdsToDiscardOnRecall(messages, userMessageId);
  return {
    recallState: (isSeen
      ? 'seen'
      : 'unseen') satisfies MessageSeenStateBeforeRecall as MessageSeenStateBeforeRecall,
    linkedAssistantIds,
    visibleLinkedAssistantIds: getVisibleLinkedAssistantIds(messages, linkedAssistantIds),
  };
}

/**
 * Returns the ids of all replies to a message that the user recalls. `pendingBatch` is a reply that
 * the chat does not show completely yet.
 */
export const mergeLinkedAssistantIdsForRecall = (
  messages: readonly LocalMessage[],
  userMessageId: string,
  pendingBatch?: PartlyShownReply | null,
): string[] => {
  const pending =
    pendingBatch?.triggerUserMessageId === userMessageId ? pendingBatch.messageIds : [];
  return [
    ...new Set([...getAssistantMessageIdsToDiscardOnRecall(messages, userMessageId), ...pending]),
  ];
};

/**
 * Returns the ids of the replies to delete when the user recalls a message. Even an "unseen"
 * message can have replies, because `resolveUserRecallState` chooses the state at random.
 */
export const getAssistantIdsToDiscardOnUserRecall = ({
  messages,
  userMessageId,
  recallState,
  pendingBatch,
}: {
  messages: readonly LocalMessage[];
  userMessageId: string;
  recallState: MessageSeenStateBeforeRecall;
  pendingBatch?: PartlyShownReply | null;
}): string[] =>
  recallState === 'seen'
    ? []
    : mergeLinkedAssistantIdsForRecall(messages, userMessageId, pendingBatch);

/**
 * Whether to delete the replies to a recalled message. Even an "unseen" message can have replies,
 * because `resolveUserRecallState` chooses the state at random.
 */
export const shouldClearPendingDisplayOnUserRecall = (
  recallState: MessageSeenStateBeforeRecall,
): boolean => recallState === 'unseen';
