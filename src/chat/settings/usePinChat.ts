import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { pinRoleOptimistically } from '@/roles/contacts';

export const usePinChat = (contact: Contact) => (pinned: boolean) => {
  sensorTrack.click(pinned ? 'turn_on_click' : 'turn_off_click', {
    content_info: { title: 'pin' },
  });
  return pinRoleOptimistically(contact, pinned);
};
