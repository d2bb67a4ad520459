import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { API_ERROR_TOAST } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles';
import { useScreenTask } from '@/ui/kit';
import { addRole } from './addRole';
import type { CreateContactOptions } from './createContact';

/**
 * The value of a chat's `from` parameter if the chat has replaced a role's page. The back button of
 * such a chat leads to the tabs.
 */
export const FROM_ROLE_PAGE = 'discover-role/detail';

const openChatFromRolePage = (id: string): void =>
  void openChat(id, { from: FROM_ROLE_PAGE, replacesScreen: true });

interface ChatTarget {
  /** The user's own copy of the role on the page, if there is one. */
  linkedRole?: Contact;
  /**
   * Builds the role to add, with the given id. Returns `undefined` if the published role or
   * template is not loaded yet.
   */
  buildContact: (id: string) => Contact | undefined;
}

/**
 * `startChat` opens the chat with a discovered role. If needed, it first adds the role to the
 * user's own roles.
 */
export function useStartChat(options?: CreateContactOptions) {
  const { t } = useTranslation();
  const [createLoading, setCreateLoading] = useState(false);
  // A second press can arrive before the next render, when `createLoading` is outdated.
  const isAdding = useRef(false);
  const [hasRequestedChat, setHasRequestedChat] = useState(false);
  const begin = useScreenTask();

  const startChat = async ({ linkedRole, buildContact }: ChatTarget): Promise<void> => {
    if (isAdding.current) return;
    if (linkedRole) {
      openChatFromRolePage(linkedRole.id);
      return;
    }
    const candidate = buildContact(createId());
    if (!candidate) return;

    const signal = getSessionSignal();
    const { isStillCurrent } = begin();
    isAdding.current = true;
    setCreateLoading(true);
    setHasRequestedChat(true);
    let addedId: string | undefined;
    try {
      addedId = await addRole(candidate, options);
    } finally {
      isAdding.current = false;
      setCreateLoading(false);
      if (!addedId) setHasRequestedChat(false);
    }
    if (!addedId || signal.aborted) return;
    // This success toast replaces the error toast of an earlier attempt.
    toast.success(t('添加角色成功'), API_ERROR_TOAST);
    // If the user has left the page in the meantime, do not open the chat. The user finds it in the
    // list of chats.
    if (isStillCurrent()) openChatFromRolePage(addedId);
  };

  return {
    startChat,
    createLoading,
    /**
     * Whether the user has pressed the button that opens the chat. Other code must then not open
     * the chat, because its greeting may not be stored yet.
     */
    hasRequestedChat,
  };
}
