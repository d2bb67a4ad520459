import { useMemo } from 'react';
import { createReplyEffects, type ReplyEffects } from './replyEffects';

export type { ReplyEffects };

/** The effects of replies for a component. The empty id leaves the role to each call. */
export const useUpdateStatus = (contactId: string): ReplyEffects =>
  useMemo(() => createReplyEffects(contactId), [contactId]);
