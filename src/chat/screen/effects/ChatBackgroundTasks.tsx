import { useProfile } from '@/core/profile';
import type { Contact } from '@/model';
import { useSendRecoveredPhoto } from '../../composer/actions/recoveredPhoto';
import type { UseChatResult } from '../../session/types';
import { useRefreshChatStyle } from '../../style/useChatStyle';
import { FROM_ROLE_PAGE } from './fromRolePage';
import { useAiContentNotice } from './useAiContentNotice';
import { useDeleteOldMemories } from './useDeleteOldMemories';
import { useFixedRedPacket } from './useFixedRedPacket';
import { useHandleBackGesture } from './useHandleBackGesture';
import { useSyncContactLastMessage, type ChatPreviewSource } from './useSyncContactLastMessage';

interface ChatBackgroundTasksProps {
  chat: ChatPreviewSource & Pick<UseChatResult, 'handleGenerateFixedRedPacket' | 'handleSendImage'>;
  contact?: Contact;
  from?: string;
}

/**
 * Runs the background tasks of an open chat, such as updating its preview in the list of chats.
 * Renders nothing. Mount it after the first paint, because none of the tasks is urgent.
 */
export function ChatBackgroundTasks({ chat, contact, from }: ChatBackgroundTasksProps) {
  const { profile } = useProfile();
  // Until the first paint, the user cannot swipe back anyway, so this can wait, too.
  useHandleBackGesture({ gestureEnabled: from !== FROM_ROLE_PAGE });
  useDeleteOldMemories(contact);
  useRefreshChatStyle(contact?.cid);
  useAiContentNotice(contact?.id);
  useFixedRedPacket(chat.handleGenerateFixedRedPacket, contact, !chat.isInitialLoading);
  useSendRecoveredPhoto(contact?.id, chat);
  useSyncContactLastMessage(chat, profile.id, contact);
  return null;
}
