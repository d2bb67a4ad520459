import { useMemo } from 'react';
import { getContacts } from '@/core/state';
import type { Contact, Frequency } from '@/model';
import { useContact } from '@/roles/contacts';
import type { ReplyAction } from '../../reply/replyAction';
import { processReflection } from './reflection';
import type { RoleWriters } from './roleWriters';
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

function applyStatus({ updateContact }: RoleWriters, action: ReplyAction, contactId: string): void {
  if (action.type !== 'change_status') return;
  updateContact('status', String(action.status_content ?? ''), contactId);
  updateContact('isBusy', Boolean(action.leave), contactId);
}

export const createReplyEffects = (contactId: string, writers: RoleWriters): ReplyEffects => ({
  handleMessageActions(actions, contact) {
    const bound = getContacts().find(({ id }) => id === contactId);
    const target = contact ?? bound;
    for (const action of actions) {
      if (target) applyStatus(writers, action, target.id);
      trackReceiveMessage(action, target, bound);
    }
  },
  processThoughts: (...thoughts) => processThoughts(writers, ...thoughts),
  processReflection: (...reflection) => processReflection(writers, ...reflection),
});

/** The effects of replies on a role, which the empty id leaves to each call. */
export function useUpdateStatus(contactId: string): ReplyEffects {
  const { updateContact, addMoment, likeMoment, commentMoment } = useContact(contactId);
  return useMemo(
    () => createReplyEffects(contactId, { updateContact, addMoment, likeMoment, commentMoment }),
    [contactId, updateContact, addMoment, likeMoment, commentMoment],
  );
}
