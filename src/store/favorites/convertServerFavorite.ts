import type { FavoriteItem, ServerMessageContent } from '@/model';
import { getStoredSoundUrl } from '../quotes/getStoredFileUrl';
import type { FetchedBackendMessage } from '../sync/serverTypes';
import type { FavoriteRecord } from './favoritesApi';

export type MoneyTransferStatus = 'pending' | 'received' | 'rejected';

export function normalizeTransferStatus(status: unknown): MoneyTransferStatus {
  switch (status) {
    case 'PENDING':
    case 'pending':
      return 'pending';
    case 'REJECTED':
    case 'rejected':
    case 'EXPIRED':
      return 'rejected';
    default:
      return 'received';
  }
}

export const convertServerFavoriteToItem = (record: FavoriteRecord): FavoriteItem => ({
  id: record.id,
  messageId: record.clientMessageId,
  createdAt: record.clientMessageTs,
  role: record.message.senderType === 'USER' ? 'user' : 'assistant',
  senderId: record.message.senderId,
  senderType: record.message.senderType,
  cid: record.cid,
  ...convertFavoriteContent(record),
});

function convertFavoriteContent({
  type,
  message,
}: FavoriteRecord): Pick<FavoriteItem, 'type' | 'content'> & Partial<FavoriteItem> {
  const isUser = message.senderType === 'USER';
  const { textContent, mediaContent, transferContent, extra } = message;
  switch (message.type ?? type) {
    case 'TEXT':
      return { type: 'text', content: textContent?.text ?? '' };
    case 'IMAGE': {
      const url = mediaContent?.url;
      return {
        type: isUser ? 'user_image' : 'ai_image',
        content: JSON.stringify({ qiniuUrl: url, url, imageUri: url }),
      };
    }
    case 'AUDIO': {
      const voiceId = extra?.voiceId ?? extra?.voice_id;
      return {
        type: isUser ? 'user_voice' : 'voice_message',
        content: mediaContent?.description || textContent?.text || '',
        duration: mediaContent?.duration,
        audioUrl: mediaContent?.url ? getStoredSoundUrl(mediaContent.url) : undefined,
        voiceId: typeof voiceId === 'string' ? voiceId : undefined,
      };
    }
    case 'TRANSFER': {
      const status = normalizeTransferStatus(transferContent?.status);
      return { type: 'transfer', content: JSON.stringify({ ...transferContent, status }) };
    }
    default:
      return { type: 'text', content: '' };
  }
}

/** Converts a message that is flagged as a favourite. */
export function convertMessageToFavorite(
  message: FetchedBackendMessage,
  cid: string,
): FavoriteItem {
  const isUser = message.senderType === 'USER';
  return {
    id: message.messageId || message.clientMessageId,
    messageId: message.clientMessageId,
    createdAt: message.clientMessageTs,
    role: isUser ? 'user' : 'assistant',
    senderId: message.senderId,
    senderType: message.senderType,
    cid,
    ...convertToFavoriteContent(message.content, isUser),
  };
}

function convertToFavoriteContent(
  content: ServerMessageContent,
  isUser: boolean,
): Pick<FavoriteItem, 'type' | 'content'> {
  const text = JSON.stringify(content);
  switch (content.type) {
    case 'text':
      return { type: 'text', content: content.content };
    case 'user_image':
      return { type: isUser ? 'user_image' : 'ai_image', content: text };
    case 'voice_message':
      return { type: isUser ? 'user_voice' : 'voice_message', content: text };
    default:
      return { type: content.type, content: text };
  }
}
