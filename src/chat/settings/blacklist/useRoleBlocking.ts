import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { blockedMessageManager } from '@/ai/proactive/blocked';
import { sensorTrack } from '@/core/analytics';
import { runInBackground } from '@/core/diagnostics';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';

/**
 * Adds a role to the user's blacklist, or removes it, and lets the role react. This must not be
 * confused with `Contact.blocked`, which means that the role has blocked the user.
 */
function changeBlacklist(contact: Contact, blockedByUser: boolean): void {
  updateRole(contact.id, { blockedByUser });
  sensorTrack.click(blockedByUser ? 'turn_on_click' : 'turn_off_click', {
    content_info: { title: 'blacklist' },
  });
  // Pass the changed role, because the prompt for the reaction must describe the new state.
  runInBackground(blockedMessageManager.onBlacklistChange({ ...contact, blockedByUser }), {
    module: 'chat',
    operation: 'reactToBlacklist',
  });
}

/**
 * Lets the user block and unblock a role. The user's blacklist has room for only one role, so
 * blocking is refused while another role is blocked.
 */
export function useRoleBlocking(contact: Contact) {
  const { t } = useTranslation();
  const [isConfirming, setIsConfirming] = useState(false);

  return {
    isConfirming,
    /** Called with the new state of the switch. Unblocks the role, or asks whether to block it. */
    toggle(isOn: boolean): void {
      if (!isOn) {
        toast(t('已将{{name}}从黑名单移除', { name: contact.name }));
        changeBlacklist(contact, false);
        return;
      }
      const other = getContacts().find(({ blockedByUser }) => blockedByUser);
      if (other) toast.error(t('你的黑名单已被{{name}}占满', { name: other.name }));
      else setIsConfirming(true);
    },
    block(): void {
      setIsConfirming(false);
      changeBlacklist(contact, true);
    },
    cancel: () => setIsConfirming(false),
  };
}
