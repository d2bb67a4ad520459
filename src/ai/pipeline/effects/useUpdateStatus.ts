import { useMemo } from 'react';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import type { RoleAction } from '../../reply/replyAction';
import { processReflection } from './momentReactions';
import { updateSenderStatusAndSendAnalytics } from './replyEffects';
import { processThoughts } from './thoughts';

/** Functions that apply the side effects of a reply, such as a change of the role's status. */
export interface ReplyEffectHandlers {
  /**
   * Stores the role's new status from a reply, and sends analytics events. `contact` is the sender,
   * by default the role of the chat.
   */
  handleMessageActions: (actions: readonly RoleAction[], contact?: Contact) => void;
  processThoughts: typeof processThoughts;
  processReflection: typeof processReflection;
}

/**
 * Returns functions that apply the effects of a role's replies, such as a new status of the role.
 */
export const useUpdateStatus = (contactId: string): ReplyEffectHandlers =>
  useMemo(
    () => ({
      handleMessageActions(actions, contact) {
        const chatRole = getContacts().find(({ id }) => id === contactId);
        updateSenderStatusAndSendAnalytics(actions, contact ?? chatRole, chatRole);
      },
      processThoughts,
      processReflection,
    }),
    [contactId],
  );
