import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { blockedMessageManager } from '@/ai/proactive/blocked';
import { sensorTrack } from '@/core/analytics';
import { runInBackground } from '@/core/diagnostics';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';

const track = (isOn: boolean) =>
  sensorTrack.click(isOn ? 'turn_on_click' : 'turn_off_click', {
    content_info: { title: 'blacklist' },
  });

const BLOCKED_ROLE_REACTION_ERROR_CONTEXT = { module: 'chat', operation: 'reactToBlacklist' };

/**
 * Lets a role react to being blocked by the user. The role writes messages or, if it had blocked
 * the user before, may unblock the user.
 */
function letRoleReactToBlock(role: Contact): void {
  const hasRoleBlockedUser = role.blocked;
  const reaction = hasRoleBlockedUser
    ? blockedMessageManager.onUserBlockAI(role)
    : blockedMessageManager.startFlow(role);
  // If the user unblocks the role or clears the chat, the role's reaction is cancelled.
  // `runInBackground` does not report this as an error.
  runInBackground(reaction, BLOCKED_ROLE_REACTION_ERROR_CONTEXT);
}

/**
 * Lets a role write a message after the user has unblocked the role. A role that still blocks the
 * user writes nothing.
 */
function letRoleReactToUnblock(role: Contact): void {
  const hasRoleBlockedUser = role.blocked;
  if (hasRoleBlockedUser) return;
  runInBackground(blockedMessageManager.unblockReaction(role), BLOCKED_ROLE_REACTION_ERROR_CONTEXT);
}

/**
 * Lets the user block and unblock a role. The user's blacklist has room for only one role, so
 * blocking is refused while another role is blocked.
 */
export function useRoleBlocking(contact: Contact) {
  const { t } = useTranslation();
  const [isAsking, setIsAsking] = useState(false);

  /**
   * Blocks or unblocks the role. Returns the changed role, because the prompt for the role's
   * reaction must describe the new state.
   */
  const setBlockedByUser = (blockedByUser: boolean): Contact => {
    updateRole(contact.id, { blockedByUser });
    track(blockedByUser);
    return { ...contact, blockedByUser };
  };

  const block = () => {
    setIsAsking(false);
    letRoleReactToBlock(setBlockedByUser(true));
  };

  const unblock = () => {
    toast(t('已将{{name}}从黑名单移除', { name: contact.name }));
    letRoleReactToUnblock(setBlockedByUser(false));
  };

  return {
    isAsking,
    /** Called with the new state of the switch. Unblocks the role, or asks whether to block it. */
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
