import { sensorTrack } from '@/core/analytics';
import { setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { pinContact as pinOnServer, unpinContact as unpinOnServer } from '@/roles';

/** The menu is gone before the row moves. */
const PAUSE = 500;

/** Moves a chat to the top, or back among the others. The server follows when it can. */
export function setContactPinned({ id, name, serverId }: Contact, pinned: boolean): void {
  const tellServer = pinned ? pinOnServer : unpinOnServer;
  if (serverId) tellServer(serverId).catch(() => undefined);
  setTimeout(() => {
    const changes = { pinned, pinnedAt: pinned ? Date.now() : undefined };
    setContacts((contacts) =>
      contacts.map((contact) => (contact.id === id ? { ...contact, ...changes } : contact)),
    );
    sensorTrack.click('chat_action_click', {
      content_info: { content: pinned ? 'pin' : 'unpin' },
      page_info: { id, title: name, type: 'ROLE' },
    });
  }, PAUSE);
}
