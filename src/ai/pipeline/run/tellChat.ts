import type { LocalMessage } from '@/model';
import { getFrequencySettings } from '../../prompt/frequency';
import { transformMessagesForAI } from '../../prompt/history/transformMessagesForAI';
import type { ReplyRun } from './ReplyRun';

/** The chat as the role knows it: without what was taken back unread. */
export const tellChat = ({ window, contact, input }: ReplyRun): LocalMessage[] =>
  transformMessagesForAI(window, getFrequencySettings(contact), {
    profileUserId: input.profile.id,
    contactUserId: contact.id,
  });

/** The same as lines of text, for a decision. */
export const toLines = (messages: readonly LocalMessage[]): string =>
  messages.map(({ role, content }) => `${role}: ${content}`).join('\n');
