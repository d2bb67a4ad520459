import { useMemo } from 'react';
import { createReplyEffects, type ReplyEffects } from './replyEffects';

export type { ReplyEffects };

/**
 * Returns functions that apply the effects of a role's replies. If `contactId` is empty, pass the
 * role to each call.
 */
export const useUpdateStatus = (contactId: string): ReplyEffects =>
  useMemo(() => createReplyEffects(contactId), [contactId]);
