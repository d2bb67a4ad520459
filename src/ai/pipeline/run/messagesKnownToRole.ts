import type { LocalMessage } from '@/model';
import { getFrequencySettings } from '../../prompt/frequency';
import { transformMessagesForAI } from '../../prompt/history/transformMessagesForAI';
import type { ReplyContext } from './replyContext';

/**
 * Returns the recent messages, for prompts in which the role decides something. Leaves out messages
 * that were recalled before the role had read them.
 */
export const getMessagesKnownToRole = ({
  recentMessages,
  contact,
  profile,
}: Pick<ReplyContext, 'recentMessages' | 'contact' | 'profile'>): LocalMessage[] =>
  transformMessagesForAI(recentMessages, getFrequencySettings(contact), {
    profileUserId: profile.id,
    contactUserId: contact.id,
  });

export const formatMessagesAsLines = (messages: readonly LocalMessage[]): string =>
  messages.map(({ role, content }) => `${role}: ${content}`).join('\n');
