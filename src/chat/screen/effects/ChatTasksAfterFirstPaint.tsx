import { useProfile } from '@/core/profile';
import type { Contact } from '@/model';
import { useSendPhotoPickedBeforeRestart } from '../../composer/actions/recoveredPhoto';
import type { UseChatResult } from '../../session/types';
import { useSyncChatStyle } from '../../style/useChatStyle';
import { DISCOVER_ROLE_PAGE_ROUTE } from './fromRolePage';
import { useAiContentNotice } from './useAiContentNotice';
import { useDeleteOldestMemoriesOverLimit } from './useDeleteOldestMemoriesOverLimit';
import { useFixedRedPacket } from './useFixedRedPacket';
import { useHandleBackGesture } from './useHandleBackGesture';
import { useSyncContactLastMessage, type ChatFieldsForPreview } from './useSyncContactLastMessage';

interface ChatTasksAfterFirstPaintProps {
  chat: ChatFieldsForPreview &
    Pick<UseChatResult, 'handleGenerateFixedRedPacket' | 'handleSendImage'>;
  contact?: Contact;
  from?: string;
}

/**
 * Runs the background tasks of an open chat, such as updating its preview in the list of chats.
 * None of these tasks is urgent, so mount this component after the first paint.
 */
export function ChatTasksAfterFirstPaint({ chat, contact, from }: ChatTasksAfterFirstPaintProps) {
  const { profile } = useProfile();
  // The user can only swipe back after the first paint, so this hook does not have to run earlier.
  useHandleBackGesture({ gestureEnabled: from !== DISCOVER_ROLE_PAGE_ROUTE });
  useDeleteOldestMemoriesOverLimit(contact);
  useSyncChatStyle(contact?.cid);
  useAiContentNotice(contact?.id);
  useFixedRedPacket(chat.handleGenerateFixedRedPacket, contact, !chat.isInitialLoading);
  useSendPhotoPickedBeforeRestart(contact?.id, chat);
  useSyncContactLastMessage(chat, profile.id, contact);
  return null;
}
