import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { blockedMessageManager } from '@/ai/unasked/blocked';
import { sensorTrack } from '@/core/analytics';
import { changeRole, getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';

const track = (isOn: boolean) =>
  sensorTrack.click(isOn ? 'turn_on_click' : 'turn_off_click', {
    content_info: { title: 'blacklist' },
  });

/** Its flow ends by an error when the user takes the block back or clears the chat. */
const ignoreCancelled = () => undefined;

/** The user's blacklist, which has room for one role. The role reacts to both. */
export function useBlacklist(contact: Contact) {
  const { t } = useTranslation();
  const [isAsking, setIsAsking] = useState(false);

  const block = () => {
    setIsAsking(false);
    // What the manager gets is the role as it is from now on.
    const blocked = { ...contact, blockedByUser: true };
    changeRole(contact.id, { blockedByUser: true });
    track(true);
    const react = contact.blocked
      ? blockedMessageManager.onUserBlockAI(blocked)
      : blockedMessageManager.startFlow(blocked);
    react.catch(ignoreCancelled);
  };

  const unblock = () => {
    toast(t('已将{{name}}从黑名单移除', { name: contact.name }));
    changeRole(contact.id, { blockedByUser: false });
    track(false);
    if (contact.blocked) return;
    const free = { ...contact, blockedByUser: false };
    blockedMessageManager.unblockReaction(free).catch(ignoreCancelled);
  };

  return {
    isAsking,
    toggle(isOn: boolean) {
      if (!isOn) return unblock();
      const other = getContacts().find(({ blockedByUser }) => blockedByUser);
      if (other) toast.error(t('你的黑名单已被{{name}}占满', { name: other.name }));
      else setIsAsking(true);
    },
    block,
    cancel: () => setIsAsking(false),
  };
}
