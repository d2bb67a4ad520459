import type { LocalMessage } from '@/model';
import { hasRequestInFlight } from '../messageRequestsInFlight';
import { normalizeServerMessages } from '../serverMessages';
import type { FetchedBackendMessage } from '../serverTypes';
import { mergeWithStoredMessage, replaceContentIfRecalled } from './serverRecalls';

interface MergedMessages {
  /** All messages, in the order of the server's messages. */
  messages: LocalMessage[];
  /** The messages that differ from the copies on this device. */
  messagesToWrite: LocalMessage[];
  /** The messages that this device does not have yet. They are also in `messagesToWrite`. */
  newMessages: LocalMessage[];
}

/**
 * Merges messages from the server with their copies on this device, and keeps changes that the
 * server did not have yet. `changedIds` are the messages that have changed on this device since the
 * request. `storedMessages` also contains the messages that `serverMessages` quote.
 */
export function mergeServerMessages(
  chatId: string,
  serverMessages: FetchedBackendMessage[],
  storedMessages: LocalMessage[],
  changedIds: ReadonlySet<string>,
): MergedMessages {
  const storedById = new Map(storedMessages.map((message) => [message.id, message]));
  const messages = normalizeServerMessages(chatId, serverMessages, storedMessages).map(
    (message) => {
      const stored = storedById.get(message.id);
      if (!stored) return replaceContentIfRecalled(message);
      const isNewerOnDevice = changedIds.has(message.id) || hasRequestInFlight(message.id);
      return isNewerOnDevice ? stored : mergeWithStoredMessage(message, stored);
    },
  );
  return {
    messages,
    messagesToWrite: messages.filter(
      (message) => !isUnchanged(message, storedById.get(message.id)),
    ),
    newMessages: messages.filter(({ id }) => !storedById.has(id)),
  };
}

/** Compares only the fields that can change on the server after the first upload. */
const isUnchanged = (message: LocalMessage, stored: LocalMessage | undefined): boolean =>
  stored !== undefined &&
  message.content === stored.content &&
  message.createdAt === stored.createdAt &&
  message.syncStatus === stored.syncStatus &&
  message.serverMessageId === stored.serverMessageId;
