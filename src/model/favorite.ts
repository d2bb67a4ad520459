/** One favorite message, as the app keeps it; there is one entry per message. */
export interface FavoriteItem {
  id: string;
  /** The message's own id. */
  messageId: string;
  /** Text, or the JSON text of the message's content. */
  content: string;
  type: string;
  createdAt: number;
  role: 'user' | 'assistant';
  senderId?: string;
  senderType?: 'USER' | 'BOT';
  cid?: string;
  duration?: number;
  audioUrl?: string;
  voiceId?: string;
  contactName?: string;
  contactAvatar?: string;
}
