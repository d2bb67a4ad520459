import { useMemo } from 'react';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import type { ReplyAction } from '../../reply/replyAction';
import { processReflection } from './momentReactions';
import { applyReplyActions } from './replyEffects';
import { processThoughts } from './thoughts';

/** Functions that apply the side effects of a reply, such as a change of the role's status. */
export interface ReplyEffectHandlers {
  /**
   * Applies changes of the role's status, and reports the received messages to analytics. Without
   * `contact`, the messages come from the role whose id was passed to the hook.
   */
  handleMessageActions: (actions: readonly ReplyAction[], contact?: Contact) => void;
  processThoughts: typeof processThoughts;
  processReflection: typeof processReflection;
}

/** Returns functions that apply the side effects of a role's replies. */
export const useUpdateStatus = (contactId: string): ReplyEffectHandlers =>
  useMemo(
    () => ({
      handleMessageActions(actions, contact) {
        const chatRole = getContacts().find(({ id }) => id === contactId);
        applyReplyActions(actions, contact ?? chatRole, chatRole);
      },
      processThoughts,
      processReflection,
    }),
    [contactId],
  );
