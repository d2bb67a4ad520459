import { isSameDay } from 'date-fns/isSameDay';
import { isAwaitingModeration } from '@/ai';
import { parseMessageContent, type LocalMessage } from '@/model';
import type { UndeliveredReason } from '../../message/MessageContext';
import type { MessageItemProps } from '../../message/MessageItem';
import { MESSAGE_PAGE_SIZE } from '../../session/reading/localPages';
import type { ChatViewState } from '../../session/types';

/**
 * The row below the last message. When a chat opens, the list shows the top of its last row, so
 * without this row, the end of a long message would be out of view.
 */
export const BOTTOM_SPACER_ROW = { id: 'end' } as const;

export type MessageListRow = LocalMessage | typeof BOTTOM_SPACER_ROW;

export const isMessageRow = (row: MessageListRow): row is LocalMessage => row !== BOTTOM_SPACER_ROW;

interface LoadedMessages {
  /** Sorted from old to new. */
  messages: LocalMessage[];
  /** Whether older messages can be loaded. */
  hasMore: boolean;
  loadMoreFailed: boolean;
  /** Id of the message at which the chat opens. `getVisibleMessages` never hides this message. */
  targetId?: string;
}

/**
 * Hides the oldest loaded message until an older message is loaded. Otherwise, a date could appear
 * above the message later and move the other rows.
 */
export function getVisibleMessages({
  messages,
  hasMore,
  loadMoreFailed,
  targetId,
}: LoadedMessages): LocalMessage[] {
  const canHideOldest = hasMore && !loadMoreFailed && messages.length >= MESSAGE_PAGE_SIZE;
  return canHideOldest && messages[0]?.id !== targetId ? messages.slice(1) : messages;
}

/**
 * The first loaded message never has a date, because no earlier message is loaded. If the list
 * shows that message (`isStartOfList`), the second message always has a date.
 */
export function shouldShowDate(
  messages: LocalMessage[],
  index: number,
  isStartOfList: boolean,
): boolean {
  const previous = messages[index - 1];
  if (!previous) return false;
  return (
    (isStartOfList && index === 1) || !isSameDay(messages[index]!.createdAt, previous.createdAt)
  );
}

/**
 * Whether a message can be added to the favourites. Recordings must be uploaded and transcribed
 * first.
 */
export function canFavoriteMessage({ content, syncStatus }: LocalMessage): boolean {
  const action = parseMessageContent(content);
  if (action.type !== 'user_voice') return true;
  const { status, qiniuUrl, duration } = action;
  const isTranscribed = status === 'completed' && Boolean(qiniuUrl) && typeof duration === 'number';
  return isTranscribed && syncStatus === 'synced';
}

/**
 * Returns the reason why a message of the user has not reached the server. Undefined if there is no
 * problem.
 */
function getUndeliveredReason(
  { id, role, syncStatus }: LocalMessage,
  { isOnline, messageIdsWaitingForUpload }: MessageRowsState,
): UndeliveredReason | undefined {
  if (role !== 'user') return undefined;
  if (syncStatus === 'failed') return 'failed';
  const isStalled = !isOnline || messageIdsWaitingForUpload.includes(id);
  return syncStatus !== 'synced' && isStalled ? 'waiting' : undefined;
}

/** The state of a chat that its message rows show. */
export interface MessageRowsState extends Pick<
  ChatViewState,
  'messages' | 'unreadMessageIds' | 'messageIdsWaitingForUpload'
> {
  isOnline: boolean;
  /**
   * Whether the oldest loaded message is hidden until older messages are loaded. Only then is it
   * known whether the message needs a date above it.
   */
  isOldestMessageHidden: boolean;
  unreadDividerId?: string;
}

export function getMessageRowProps(message: LocalMessage, state: MessageRowsState) {
  const { messages, unreadMessageIds, unreadDividerId, isOldestMessageHidden } = state;
  const index = messages.indexOf(message);
  const lastUserIndex = messages.findLastIndex(({ role }) => role === 'user');
  return {
    // The role cannot read a message before it has passed moderation.
    unread: isAwaitingModeration(message) || unreadMessageIds.includes(message.id),
    showTimeMsg: shouldShowDate(messages, index, !isOldestMessageHidden),
    showUnreadDivider: message.id === unreadDividerId,
    delivery: getUndeliveredReason(message, state),
    retryEnabled: lastUserIndex >= 0 && index >= lastUserIndex,
  } satisfies Partial<MessageItemProps>;
}

const rowTypes = new WeakMap<LocalMessage, string>();

/**
 * Returns the type of a row. When a row scrolls out of view, the list reuses it for a row of the
 * same type. The list calls this very often, so the results are cached.
 */
export function getRowType(message: MessageListRow): string {
  if (!isMessageRow(message)) return message.id;
  const known = rowTypes.get(message);
  if (known) return known;
  const type = message.role + (/"type":"(\w+)"/.exec(message.content)?.[1] ?? 'text');
  rowTypes.set(message, type);
  return type;
}
