import { apiClient } from '@/core/api';

export interface ServerLastMessage {
  cid: string;
  lastMessagePreview?: string | null;
}

/** The newest message of each conversation, in a few words. */
export const getLastMessagesByCid = (cids: string[]) =>
  apiClient.post<ServerLastMessage[]>('/v1/chat/conversations/query/last-messages', { cids });
