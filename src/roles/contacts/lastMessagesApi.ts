import { apiClient } from '@/core/api';
import { AUTO_RETRIED_REQUEST_OPTIONS } from './autoRetriedRequest';

export interface ServerLastMessage {
  cid: string;
  lastMessagePreview?: string | null;
  /** When the message was written, in milliseconds. */
  lastClientMessageTs?: number;
}

/** Fetches a short preview of the newest message of each conversation. */
export const getLastMessagesByCid = (cids: string[]) =>
  apiClient.post<ServerLastMessage[]>(
    '/v1/chat/conversations/query/last-messages',
    { cids },
    AUTO_RETRIED_REQUEST_OPTIONS,
  );
