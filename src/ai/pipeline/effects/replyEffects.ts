import { getContacts, updateRole } from '@/core/state';
import type { Contact, Frequency } from '@/model';
import type { ReplyAction } from '../../reply/replyAction';
import { processReflection } from './reflection';
import { processThoughts } from './thoughts';
import { trackReceiveMessage } from './trackReceiveMessage';

/** Functions that apply the side effects of a reply, such as a change of the role's status. */
export interface ReplyEffects {
  /** Applies changes of the role's status, and reports the received messages to analytics. */
  handleMessageActions: (actions: readonly ReplyAction[], contact?: Contact) => void;
  processThoughts: (
    thoughts: readonly ReplyAction[],
    contact: Contact,
    momentFrequency?: Frequency,
  ) => Promise<void>;
  processReflection: (reflection: readonly ReplyAction[], roleId: string) => void;
}

function applyStatusChange({ type, status_content, leave }: ReplyAction, contactId: string): void {
  if (type !== 'change_status') return;
  updateRole(contactId, { status: String(status_content ?? ''), isBusy: leave === true });
}

/**
 * Returns functions that apply the side effects of a role's replies. If `contactId` is empty,
 * callers must pass the role to each function.
 */
export const createReplyEffects = (contactId: string): ReplyEffects => ({
  handleMessageActions(actions, contact) {
    const chatRole = getContacts().find(({ id }) => id === contactId);
    const target = contact ?? chatRole;
    for (const action of actions) {
      if (target) applyStatusChange(action, target.id);
      trackReceiveMessage(action, target, chatRole);
    }
  },
  processThoughts,
  processReflection,
});
