import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { blockedMessageManager } from '@/ai/proactive/blocked';
import { sensorTrack } from '@/core/analytics';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';

const track = (isOn: boolean) =>
  sensorTrack.click(isOn ? 'turn_on_click' : 'turn_off_click', {
    content_info: { title: 'blacklist' },
  });

/**
 * Ignores that the role's reaction was cancelled, which happens when the user unblocks the role or
 * clears the chat.
 */
const ignoreCancelled = () => undefined;

/**
 * Returns a function that blocks or unblocks the role. The user can block only one role at a time.
 * The role reacts to both changes with a message.
 */
export function useBlacklist(contact: Contact) {
  const { t } = useTranslation();
  const [isAsking, setIsAsking] = useState(false);

  const block = () => {
    setIsAsking(false);
    // Pass the role with the new value, because the prompt for the reaction must describe the role
    // as blocked.
    const blockedRole = { ...contact, blockedByUser: true };
    updateRole(contact.id, { blockedByUser: true });
    track(true);
    const reaction = contact.blocked
      ? blockedMessageManager.onUserBlockAI(blockedRole)
      : blockedMessageManager.startFlow(blockedRole);
    reaction.catch(ignoreCancelled);
  };

  const unblock = () => {
    toast(t('已将{{name}}从黑名单移除', { name: contact.name }));
    updateRole(contact.id, { blockedByUser: false });
    track(false);
    if (contact.blocked) return;
    const unblockedRole = { ...contact, blockedByUser: false };
    blockedMessageManager.unblockReaction(unblockedRole).catch(ignoreCancelled);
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
