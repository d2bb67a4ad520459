import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { API_ERROR_TOAST } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles';
import { useScreenTaskStarter } from '@/ui/kit';
import { addRoleToContacts } from './addRoleToContacts';
import type { CreateContactOptions } from './createContact';

/**
 * The `from` parameter of a chat that was opened from a role's page. The chat replaces that page,
 * so its back button opens the tabs.
 */
export const DISCOVER_ROLE_PAGE_PATH = 'discover-role/detail';

const openChatFromRolePage = (id: string): void =>
  void openChat(id, { from: DISCOVER_ROLE_PAGE_PATH, replacesScreen: true });

interface StartChatInput {
  /** The role in the user's own list, if the user has already added the role. */
  chatRole?: Contact;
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
  /** The progress of adding the role since the page was opened. */
  const [progress, setProgress] = useState<'idle' | 'adding' | 'added'>('idle');
  // `progress` changes only with the next render. This ref changes immediately, so that a quick
  // second press is ignored.
  const isAdding = useRef(false);
  const begin = useScreenTaskStarter();

  const startChat = async ({ chatRole, buildContact }: StartChatInput): Promise<void> => {
    if (isAdding.current) return;
    if (chatRole) {
      openChatFromRolePage(chatRole.id);
      return;
    }
    const candidate = buildContact(createId());
    if (!candidate) return;

    const signal = getSessionSignal();
    const { isStillCurrent } = begin();
    isAdding.current = true;
    setProgress('adding');
    let addedId: string | undefined;
    try {
      addedId = await addRoleToContacts(candidate, options);
    } finally {
      isAdding.current = false;
      setProgress(addedId ? 'added' : 'idle');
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
    createLoading: progress === 'adding',
    /**
     * Whether `startChat` is adding the role, or has added it. `startChat` then opens the chat
     * itself. If other code opened the chat earlier, the greeting could be missing.
     */
    isAddingOrAdded: progress !== 'idle',
  };
}
