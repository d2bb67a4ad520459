import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { setRolePinnedIgnoringErrors } from '@/roles';
import { getConversationName, isPinned } from '../listConversations';
import { ChatMenu, type SharedChatMenuProps } from './ChatMenu';
import { deleteContactAfterConfirmation } from './deleteContact';

function setContactPinned(contact: Contact, pinned: boolean): void {
  void setRolePinnedIgnoringErrors(contact, pinned);
  sensorTrack.click('chat_action_click', {
    content_info: { content: pinned ? 'pin' : 'unpin' },
    page_info: { id: contact.id, title: contact.name, type: 'ROLE' },
  });
}

export function ContactMenu({ contact, ...menuProps }: SharedChatMenuProps & { contact: Contact }) {
  const { t } = useTranslation();
  return (
    <ChatMenu
      {...menuProps}
      name={getConversationName(contact, t)}
      isPinned={isPinned(contact)}
      onPin={(pinned) => setContactPinned(contact, pinned)}
      onDelete={() => deleteContactAfterConfirmation(contact)}
    />
  );
}
