import { useProfile } from '@/core/profile';
import type { Contact } from '@/model';
import type { UseChatResult } from '../../session/types';
import { useChatStyle } from '../../style/useChatStyle';
import { useAiContentNotice } from './useAiContentNotice';
import { useFixedRedPacket } from './useFixedRedPacket';
import { useSyncContactLastMessage } from './useSyncContactLastMessage';

interface ChatServicesProps {
  chat: Pick<UseChatResult, 'messages' | 'isInitialLoading' | 'handleGenerateFixedRedPacket'>;
  contact?: Contact;
}

/** What an open chat sees to beside its messages. The eye does not wait for any of it. */
export function ChatServices({ chat, contact }: ChatServicesProps) {
  const { profile } = useProfile();
  useChatStyle(contact?.cid);
  useAiContentNotice(contact?.id);
  useFixedRedPacket(chat.handleGenerateFixedRedPacket, contact, !chat.isInitialLoading);
  useSyncContactLastMessage({
    contact,
    messages: chat.messages,
    userId: profile.id,
    isLoading: chat.isInitialLoading,
  });
  return null;
}
