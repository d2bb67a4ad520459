import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { API_TOAST } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles';
import { useScreenWork } from '@/ui/kit';
import type { CreateContactOptions } from './createContact';
import { useCreateContact } from './useCreateContact';

/** The chat leads back to the tabs, and not to the page that it took the place of. */
export const FROM_ROLE_PAGE = 'discover-role/detail';

const open = (id: string): void => void openChat(id, { from: FROM_ROLE_PAGE, replaces: true });

interface Source {
  /** The user's own role that was made from the one on the page. */
  linked?: Contact;
  /** What the user would get, unless there is nothing to make it from. */
  toContact: (id: string) => Contact | undefined;
}

/** The way from a role's page to a chat with it, which makes the role the user's own first. */
export function useStartChat(options?: CreateContactOptions) {
  const { t } = useTranslation();
  const { createContact, createLoading } = useCreateContact(options);
  const [hasAskedForChat, setHasAskedForChat] = useState(false);
  const begin = useScreenWork();

  const startChat = async ({ linked, toContact }: Source): Promise<void> => {
    if (createLoading) return;
    if (linked) return open(linked.id);
    const candidate = toContact(createId());
    if (!candidate) return;

    const signal = getSessionSignal();
    const { isHere } = begin();
    setHasAskedForChat(true);
    const addedId = await createContact(candidate);
    if (signal.aborted) return;
    if (!addedId) {
      setHasAskedForChat(false);
      return;
    }
    // In the place of a failure before it.
    toast.success(t('添加角色成功'), API_TOAST);
    // Whoever has gone on meanwhile finds the chat in the list.
    if (isHere()) open(addedId);
  };

  return {
    startChat,
    createLoading,
    /** From the press on, so that nothing else leads to the chat before its greeting is there. */
    hasAskedForChat,
  };
}
