import { useEffect } from 'react';
import { useProfile } from '@/core/profile';
import type { Contact } from '@/model';
import { useContact } from '@/roles/contacts';
import {
  getCachedOrContactMemoryList,
  getPreferredMemoryList,
  limitMemoryListItemsForSyncedCid,
} from '@/roles/memories';
import { setMemoryListByCid } from '@/roles/memorySync';
import { useSendLatePhoto } from '../../composer/actions/latePhoto';
import type { UseChatResult } from '../../session/types';
import { useChatStyle } from '../../style/useChatStyle';
import { FROM_ROLE_PAGE } from './fromRolePage';
import { useAiContentNotice } from './useAiContentNotice';
import { useFixedRedPacket } from './useFixedRedPacket';
import { useHandleBackGesture } from './useHandleBackGesture';
import { useSyncContactLastMessage, type ChatPreviewInput } from './useSyncContactLastMessage';

interface ChatBackgroundTasksProps {
  chat: ChatPreviewInput & Pick<UseChatResult, 'handleGenerateFixedRedPacket' | 'handleSendImage'>;
  contact?: Contact;
  from?: string;
}

/**
 * Deletes old memories from the device if the server has a copy of all memories. Keeps the newest
 * memories.
 */
function useDeleteOldRoleMemories({ id, cid, memories, memoryList }: Partial<Contact> = {}): void {
  const { updateContact } = useContact(id ?? '');
  useEffect(() => {
    if (!cid) return;
    const list = getCachedOrContactMemoryList(
      cid,
      getPreferredMemoryList({ memories, memoryList }),
    );
    const newestMemories = limitMemoryListItemsForSyncedCid(cid, list);
    // Stop if no memory needs to be deleted. Storing the list again would run this effect forever.
    if (newestMemories.length === list.length) return;
    // The memories are stored in two places, so update the list of the conversation and the list in
    // the role's record.
    setMemoryListByCid(cid, newestMemories);
    updateContact('memoryList', newestMemories);
  }, [cid, memories, memoryList, updateContact]);
}

/**
 * Runs the background tasks of an open chat, such as updating its preview in the list of chats.
 * Renders nothing. Mount it after the first paint, because none of the tasks is urgent.
 */
export function ChatBackgroundTasks({ chat, contact, from }: ChatBackgroundTasksProps) {
  const { profile } = useProfile();
  useHandleBackGesture({ gestureEnabled: from !== FROM_ROLE_PAGE });
  useDeleteOldRoleMemories(contact);
  // Called only to store the current style for the message rows.
  useChatStyle(contact?.cid);
  useAiContentNotice(contact?.id);
  useFixedRedPacket(chat.handleGenerateFixedRedPacket, contact, !chat.isInitialLoading);
  useSendLatePhoto(contact?.id, chat);
  useSyncContactLastMessage(chat, profile.id, contact);
  return null;
}
