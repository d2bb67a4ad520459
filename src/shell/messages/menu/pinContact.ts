import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { pinRoleEvenIfRefused } from '@/roles';

/** Moves a chat to the top, or back among the others. */
export function setContactPinned(contact: Contact, pinned: boolean): void {
  void pinRoleEvenIfRefused(contact, pinned);
  sensorTrack.click('chat_action_click', {
    content_info: { content: pinned ? 'pin' : 'unpin' },
    page_info: { id: contact.id, title: contact.name, type: 'ROLE' },
  });
}
