export interface FavoriteItem {
  id: string;
  /** The id of the message in its chat. */
  messageId: string;
  /** Plain text, or the content of the message as a JSON string. */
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
