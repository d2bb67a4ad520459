import type { ServerMessageContent } from '@/model';

/** One message as the server takes it. */
export interface BackendMessage {
  senderId: string;
  senderType: 'USER' | 'BOT';
  /** The message's own id, by which the server knows it again. */
  clientMessageId: string;
  clientMessageTs: number;
  blockedWhenSent?: boolean;
  content: ServerMessageContent;
  /** All that the server keeps of a quote. */
  quotedClientMessageId?: string;
}

/** One message as the server gives it back. */
export interface ServerMessage extends BackendMessage {
  messageId: string;
  /** The user has unlocked what the role took back. */
  isPeeked?: boolean;
  isRecalled?: boolean;
  isFavorited?: boolean;
}

/** What became of one uploaded message. "exists" means that an earlier upload had arrived. */
export interface UploadResult {
  clientMessageId: string;
  messageId: string;
  status: 'created' | 'exists' | 'failed';
}
