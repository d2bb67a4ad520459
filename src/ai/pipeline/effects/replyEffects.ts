import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import type { RoleAction } from '../../reply/replyAction';
import { trackReceiveMessage } from './trackReceiveMessage';

interface MessageAnalyticsOptions {
  /**
   * Whether the role has written without a message from the user. The analytics events of such
   * messages leave out the role's template and voice.
   */
  isProactive?: boolean;
}

export function updateRoleStatusAndSendAnalytics(
  actions: readonly RoleAction[],
  contact: Contact,
  { isProactive = false }: MessageAnalyticsOptions = {},
): void {
  const chatRole = isProactive ? undefined : getContacts().find(({ id }) => id === contact.id);
  updateSenderStatusAndSendAnalytics(actions, contact, chatRole);
}

/**
 * Updates the sender's status if the reply changes it, and reports the messages to analytics.
 * `chatRole` is the role whose chat contains the messages.
 */
export function updateSenderStatusAndSendAnalytics(
  actions: readonly RoleAction[],
  sender: Contact | undefined,
  chatRole: Contact | undefined,
): void {
  for (const action of actions) {
    if (sender && action.type === 'change_status') {
      const status = String(action.status_content ?? '');
      updateRole(sender.id, { status, isBusy: action.leave === true });
    }
    trackReceiveMessage(action, sender, chatRole);
  }
}
