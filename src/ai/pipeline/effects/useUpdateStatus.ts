import { useMemo } from 'react';
import { createReplyEffects, type ReplyEffects } from './replyEffects';

export type { ReplyEffects };

/**
 * Returns functions that apply the effects of a role's replies. With an empty id, each call has to
 * name the role.
 */
export const useUpdateStatus = (contactId: string): ReplyEffects =>
  useMemo(() => createReplyEffects(contactId), [contactId]);
