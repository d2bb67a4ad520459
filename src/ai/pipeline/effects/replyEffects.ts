import { changeRole, getContacts } from '@/core/state';
import type { Contact, Frequency } from '@/model';
import type { ReplyAction } from '../../reply/replyAction';
import { processReflection } from './reflection';
import { processThoughts } from './thoughts';
import { trackReceiveMessage } from './trackReceiveMessage';

/** What a role's reply changes beside the messages of its chat. */
export interface ReplyEffects {
  /** Applies changes of status, and counts the messages that were received. */
  handleMessageActions: (actions: readonly ReplyAction[], contact?: Contact) => void;
  processThoughts: (
    thoughts: readonly ReplyAction[],
    contact: Contact,
    momentFrequency?: Frequency,
  ) => Promise<void>;
  processReflection: (reflection: readonly ReplyAction[], roleId: string) => void;
}

function applyStatus({ type, status_content, leave }: ReplyAction, contactId: string): void {
  if (type !== 'change_status') return;
  changeRole(contactId, { status: String(status_content ?? ''), isBusy: leave === true });
}

/** The effects of replies on a role, which the empty id leaves to each call. */
export const createReplyEffects = (contactId: string): ReplyEffects => ({
  handleMessageActions(actions, contact) {
    const bound = getContacts().find(({ id }) => id === contactId);
    const target = contact ?? bound;
    for (const action of actions) {
      if (target) applyStatus(action, target.id);
      trackReceiveMessage(action, target, bound);
    }
  },
  processThoughts,
  processReflection,
});
