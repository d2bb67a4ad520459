import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { API_ERROR_TOAST } from '@/core/api';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { addRoleToContacts, type RoleSource } from './addRoleToContacts';
import type { CreateContactOptions } from './createContact';
import { replaceRolePageWithChat } from './replaceRolePageWithChat';

interface StartChatInput {
  /** The role in the user's own list, if the user has already added the role. */
  chatRole?: Contact;
  /** The published role or template to copy. Undefined until it is loaded. */
  source?: RoleSource;
}

/**
 * Returns `startChat`, a function that opens the chat with a discovered role. If the user has not
 * added the role yet, `startChat` first adds it to the user's own roles.
 */
export function useStartChat(options?: CreateContactOptions) {
  const { t } = useTranslation();
  const [progress, setProgress] = useState<'idle' | 'adding' | 'added'>('idle');
  const beginAdding = useScreenTaskStarter();

  const addRoleAndOpenChat = async (source: RoleSource): Promise<void> => {
    const { isStillCurrent } = beginAdding();
    setProgress('adding');
    // After a double press, both calls wait for the same role, which is added only once.
    const addedId = await addRoleToContacts(source, options);
    setProgress(addedId ? 'added' : 'idle');
    // After a failure, `addRoleToContacts` has already shown an error.
    if (!addedId) return;
    // This success toast replaces the error toast of an earlier attempt.
    toast.success(t('添加角色成功'), API_ERROR_TOAST);
    // If the user has left the page in the meantime, do not open the chat. The user finds it in the
    // list of chats.
    if (isStillCurrent()) replaceRolePageWithChat(addedId);
  };

  const startChat = ({ chatRole, source }: StartChatInput): void => {
    if (chatRole) replaceRolePageWithChat(chatRole.id);
    else if (source) void addRoleAndOpenChat(source);
  };

  return {
    startChat,
    createLoading: progress === 'adding',
    /** Whether `startChat` is adding the role, or has added it since the page was opened. */
    isAddingOrAdded: progress !== 'idle',
  };
}
