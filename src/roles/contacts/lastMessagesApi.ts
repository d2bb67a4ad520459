import { apiClient } from '@/core/api';
import { IN_THE_BACKGROUND } from './backgroundRequest';

export interface ServerLastMessage {
  cid: string;
  lastMessagePreview?: string | null;
  /** When that message was written. */
  lastClientMessageTs?: number;
}

/** The newest message of each conversation, in a few words. */
export const getLastMessagesByCid = (cids: string[]) =>
  apiClient.post<ServerLastMessage[]>(
    '/v1/chat/conversations/query/last-messages',
    { cids },
    IN_THE_BACKGROUND,
  );
