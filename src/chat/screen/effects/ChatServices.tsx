import { useProfile } from '@/core/profile';
import type { Contact } from '@/model';
import { useLatePhoto } from '../../composer/actions/latePhoto';
import type { UseChatResult } from '../../session/types';
import { useChatStyle } from '../../style/useChatStyle';
import { FROM_ROLE_PAGE } from './fromRolePage';
import { useAiContentNotice } from './useAiContentNotice';
import { useFixedRedPacket } from './useFixedRedPacket';
import { useHandleBackGesture } from './useHandleBackGesture';
import { useMemoryTrim } from './useMemoryTrim';
import { useSyncContactLastMessage, type PreviewedChat } from './useSyncContactLastMessage';

interface ChatServicesProps {
  chat: PreviewedChat & Pick<UseChatResult, 'handleGenerateFixedRedPacket' | 'handleSendImage'>;
  contact?: Contact;
  from?: string;
}

/** What an open chat sees to beside its messages. The eye does not wait for any of it. */
export function ChatServices({ chat, contact, from }: ChatServicesProps) {
  const { profile } = useProfile();
  useHandleBackGesture({ gestureEnabled: from !== FROM_ROLE_PAGE });
  useMemoryTrim(contact);
  useChatStyle(contact?.cid);
  useAiContentNotice(contact?.id);
  useFixedRedPacket(chat.handleGenerateFixedRedPacket, contact, !chat.isInitialLoading);
  useLatePhoto(contact?.id, chat);
  useSyncContactLastMessage(chat, profile.id, contact);
  return null;
}
