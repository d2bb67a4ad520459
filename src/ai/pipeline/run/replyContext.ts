import { isImmersiveRoleplayEnabled } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { getAiJson, type GetAiJsonFunction } from '../../jobs/completionJob';
import { getFrequencySettings } from '../../prompt/frequency';
import { transformMessagesForAI } from '../../prompt/history/transformMessagesForAI';
import type { GenerateOptions, ReplyGenerationInput } from '../types';
import { getGenerationTriggerUserMessageId } from './generationGuard';
import { readRecentMessages } from './readRecentMessages';
import { findEventToMentionInReply, type EventToMentionInReply } from './replyEvent';
import type { ReplyAttempt } from './ReplyAttempt';

/** The data that all steps of a reply use. Collected once, before the first step. */
export interface ReplyContext extends Pick<
  ReplyGenerationInput,
  'moments' | 'profile' | 'callbacks' | 'syncMultipleMessages'
> {
  /** The progress of the reply. Unlike all other fields, this object changes during the reply. */
  readonly attempt: ReplyAttempt;
  readonly contact: Contact;
  readonly options: GenerateOptions;
  readonly askModel: GetAiJsonFunction;
  /** Whether the role replies with the next part of a story, instead of chat messages. */
  readonly isStoryMode: boolean;
  /** The newest messages of the chat, up to the number that the role's settings allow. */
  readonly recentMessages: LocalMessage[];
  readonly event?: EventToMentionInReply;
}

/**
 * Collects what the role's reply needs, such as the recent messages. Also records the user's last
 * message before the reply in `attempt`. Rejects if the reply was cancelled.
 */
export async function prepareReplyContext(
  attempt: ReplyAttempt,
  contact: Contact,
  input: ReplyGenerationInput,
  options: GenerateOptions,
): Promise<ReplyContext> {
  const { messages, moments, profile, callbacks, syncMultipleMessages, askModel } = input;
  const isStoryMode = isImmersiveRoleplayEnabled(contact.id);
  const recentMessages = await attempt.rejectIfCancelled(
    readRecentMessages(contact, messages, options),
  );
  // The role replies to the user's last message in `recentMessages`. If the caller has requested a
  // reply to an older message (`options.questionId`), `recentMessages` contains no later messages
  // of the user.
  const questionId = getGenerationTriggerUserMessageId(recentMessages);
  const question = recentMessages.find(({ id }) => id === questionId);
  const event = findEventToMentionInReply(
    attempt.chat,
    contact,
    question,
    options.extraSystemPrompt,
  );
  const isReactionToEvent = event !== undefined;
  attempt.setQuestion(questionId, isReactionToEvent);
  return {
    moments,
    profile,
    callbacks,
    syncMultipleMessages,
    attempt,
    contact,
    options,
    askModel: askModel ?? getAiJson,
    isStoryMode,
    recentMessages,
    event,
  };
}

/**
 * Returns the messages for the role's prompts. Leaves out messages that were recalled before the
 * role had read them.
 */
export const getMessagesKnownToRole = ({
  recentMessages,
  contact,
  profile,
}: ReplyContext): LocalMessage[] =>
  transformMessagesForAI(recentMessages, getFrequencySettings(contact), {
    profileUserId: profile.id,
    contactUserId: contact.id,
  });

export const formatMessagesAsLines = (messages: readonly LocalMessage[]): string =>
  messages.map(({ role, content }) => `${role}: ${content}`).join('\n');
