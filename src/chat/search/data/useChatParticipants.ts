import { useTranslation } from '@/core/i18n/useTranslation';
import { useProfile } from '@/core/profile';
import type { Contact } from '@/model';
import { useContact } from '@/roles/contacts';
import type { ChatSearchContext } from './useChatSearchContext';

export interface ChatParticipant {
  name: string;
  avatar?: string | number;
  /**
   * The person's ids on this device, on the server and in the sibling app. Messages and payments
   * may contain any of these ids.
   */
  ids: string[];
}

const removeEmptyIds = (...ids: (string | undefined)[]): string[] => ids.flatMap((id) => id || []);

/**
 * Returns the names, avatars and ids of the user and the role. In groups, `role` only has a default
 * name, and `contact` is undefined.
 */
export function useChatParticipants({ chatId, groupId }: ChatSearchContext): {
  me: ChatParticipant;
  role: ChatParticipant;
  contact?: Contact;
} {
  const { t } = useTranslation();
  const { profile } = useProfile();
  const contact = useContact(groupId ? '' : chatId).contact;
  return {
    me: {
      name: profile.name || t('我'),
      avatar: profile.avatar,
      ids: removeEmptyIds(profile.id, profile.uid2),
    },
    role: {
      name: contact?.name || t('对方'),
      avatar: contact?.avatar,
      ids: removeEmptyIds(contact?.id, contact?.serverId),
    },
    contact,
  };
}
