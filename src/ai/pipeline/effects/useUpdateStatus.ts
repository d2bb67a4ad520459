import { useMemo } from 'react';
import { createReplyEffects, type ReplyEffects } from './replyEffects';

export type { ReplyEffects };

/**
 * Returns functions that apply the side effects of a role's replies. If `contactId` is empty,
 * callers must pass the role to each function.
 */
export const useUpdateStatus = (contactId: string): ReplyEffects =>
  useMemo(() => createReplyEffects(contactId), [contactId]);
