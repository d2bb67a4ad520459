import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { API_ERROR_TOAST } from '@/core/api';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles';
import { useScreenTaskStarter } from '@/ui/kit';
import { addRoleToContacts, type RoleSource } from './addRoleToContacts';
import type { CreateContactOptions } from './createContact';

/**
 * The `from` parameter of a chat that was opened from a role's page. With this value, the chat's
 * back button opens the main screen with the tabs, not the previous screen.
 */
export const DISCOVER_ROLE_PAGE_PATH = 'discover-role/detail';

const openChatFromRolePage = (id: string): void =>
  void openChat(id, { from: DISCOVER_ROLE_PAGE_PATH, replacesScreen: true });

interface StartChatInput {
  /** The role in the user's own list, if the user has already added the role. */
  chatRole?: Contact;
  /** The published role or template to copy. Undefined until it is loaded. */
  source?: RoleSource;
}

/**
 * `startChat` opens the chat with a discovered role. If needed, it first adds the role to the
 * user's own roles.
 */
export function useStartChat(options?: CreateContactOptions) {
  const { t } = useTranslation();
  /** The progress of adding the role since the page was opened. */
  const [progress, setProgress] = useState<'idle' | 'adding' | 'added'>('idle');
  const begin = useScreenTaskStarter();

  const startChat = async ({ chatRole, source }: StartChatInput): Promise<void> => {
    if (chatRole) {
      openChatFromRolePage(chatRole.id);
      return;
    }
    if (!source) return;

    const { isStillCurrent } = begin();
    setProgress('adding');
    const addedId = await addRoleToContacts(source, options);
    setProgress(addedId ? 'added' : 'idle');
    // After a failure, `addRoleToContacts` has already shown an error.
    if (!addedId) return;
    // This success toast replaces the error toast of an earlier attempt.
    toast.success(t('添加角色成功'), API_ERROR_TOAST);
    // If the user has left the page in the meantime, do not open the chat. The user finds it in the
    // list of chats. After a double press on the chat button, only the second call of `startChat`
    // opens the chat.
    if (isStillCurrent()) openChatFromRolePage(addedId);
  };

  return {
    startChat,
    /** Whether `startChat` is adding the role. */
    createLoading: progress === 'adding',
    /**
     * Whether `startChat` is adding the role, or has added it. In both cases, `startChat` itself
     * opens the chat. So do not pass the added role to `useRedirectFromWebLink`, which would open
     * the chat a second time.
     */
    isAddingOrAdded: progress !== 'idle',
  };
}
