import { useTranslation } from 'react-i18next';
import { getContacts } from '@/core/state';
import { toast } from '@/platform/toast';
import { openChat, type BotRecord } from '@/roles';
import { contactFromBot } from '../add/contactFromBot';
import { findLinkedContact } from '../add/findLinkedContact';
import { useCreateContact } from '../add/useCreateContact';

const FROM_HERE = { from: 'discover-role/detail' };

/** Opens the chat with a published role, which becomes one of the user's own first. */
export function useChatWithBot() {
  const { t } = useTranslation();
  const { createContact, createLoading } = useCreateContact();

  const chat = async (bot: BotRecord): Promise<void> => {
    const linked = findLinkedContact(getContacts(), bot);
    if (linked) return openChat(linked.id, FROM_HERE);

    const candidate = contactFromBot(bot);
    if (await createContact(candidate)) {
      toast.success(t('添加角色成功'));
      await openChat(candidate.id, FROM_HERE);
    } else {
      toast.error(t('添加角色失败，请稍后重试'), { id: 'add-contact-failed' });
    }
  };

  return { chat, isAdding: createLoading };
}
