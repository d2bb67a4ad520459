import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { API_ERROR_TOAST } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles';
import { useScreenTask } from '@/ui/kit';
import type { CreateContactOptions } from './createContact';
import { useCreateContact } from './useCreateContact';

/**
 * The `from` parameter of a chat that has replaced a role's page. The back button of such a chat
 * leads to the tabs.
 */
export const FROM_ROLE_PAGE = 'discover-role/detail';

const openFromRolePage = (id: string): void =>
  void openChat(id, { from: FROM_ROLE_PAGE, replacesScreen: true });

interface ChatSource {
  /** The role in the user's own list that was copied from the one on the page. */
  linkedRole?: Contact;
  /**
   * Builds the role to add, with the given id. Returns `undefined` if the source is not loaded yet.
   */
  buildContact: (id: string) => Contact | undefined;
}

/**
 * Opens the chat with a discovered role, and adds the role to the user's own roles first if needed.
 */
export function useStartChat(options?: CreateContactOptions) {
  const { t } = useTranslation();
  const { createContact, createLoading } = useCreateContact(options);
  const [hasRequestedChat, setHasRequestedChat] = useState(false);
  const begin = useScreenTask();

  const startChat = async ({ linkedRole, buildContact }: ChatSource): Promise<void> => {
    if (createLoading) return;
    if (linkedRole) {
      openFromRolePage(linkedRole.id);
      return;
    }
    const candidate = buildContact(createId());
    if (!candidate) return;

    const signal = getSessionSignal();
    const { isStillCurrent } = begin();
    setHasRequestedChat(true);
    const addedId = await createContact(candidate);
    if (signal.aborted) return;
    if (!addedId) {
      setHasRequestedChat(false);
      return;
    }
    // Replaces the toast of an earlier failure.
    toast.success(t('添加角色成功'), API_ERROR_TOAST);
    // If the user has left the page in the meantime, the chat is in the list of chats.
    if (isStillCurrent()) openFromRolePage(addedId);
  };

  return {
    startChat,
    createLoading,
    /**
     * Whether the user has requested the chat on this page. Nothing else must open the chat then,
     * because its greeting may not be stored yet.
     */
    hasRequestedChat,
  };
}
