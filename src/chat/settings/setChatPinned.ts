import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { setRolePinnedOrRevert } from '@/roles/contacts';

/** Pins or unpins a chat. If the server refuses the change, reverts it and shows a toast. */
export function setChatPinned(contact: Contact, pinned: boolean): Promise<void> {
  sensorTrack.click(pinned ? 'turn_on_click' : 'turn_off_click', {
    content_info: { title: 'pin' },
  });
  return setRolePinnedOrRevert(contact, pinned);
}
