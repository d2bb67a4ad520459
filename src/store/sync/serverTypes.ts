import type { ServerMessageContent } from '@/model';

/** A chat that has a conversation on the server. */
export interface ServerChat {
  /** The id of the chat on this device. */
  chatId: string;
  /** The id of the conversation on the server. */
  cid: string;
}

/** A message as it is uploaded to the server. */
export interface BackendMessage {
  senderId: string;
  senderType: 'USER' | 'BOT';
  /** The id of the message on this device. The server uses it to detect repeated uploads. */
  clientMessageId: string;
  clientMessageTs: number;
  blockedWhenSent?: boolean;
  content: ServerMessageContent;
  /** The server stores only the id of a quoted message, not the text of the quote. */
  quotedClientMessageId?: string;
}

/** A message as the server returns it. */
export interface FetchedBackendMessage extends BackendMessage {
  messageId: string;
  /** Whether the user has paid to read this message, which the role had recalled. */
  isPeeked?: boolean;
  isRecalled?: boolean;
  isFavorited?: boolean;
}

/**
 * The result for one uploaded message. "exists" means that the server already had it from an
 * earlier upload.
 */
export interface MessageUploadResult {
  clientMessageId: string;
  /** The id of the message on the server. */
  messageId: string;
  status: 'created' | 'exists' | 'failed';
}
