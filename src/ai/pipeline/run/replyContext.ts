import { isImmersiveRoleplayEnabled } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { getAiJson, type GetAiJsonFunction } from '../../jobs/completionJob';
import type { GenerateOptions, ReplyGenerationInput } from '../types';
import { getActiveChatReplies, type ChatReplyManager } from './ChatReplyManager';
import { readRecentMessages } from './readRecentMessages';
import { findEventToMentionInReply, type EventToMentionInReply } from './replyEvent';
import type { ReplyAttempt, ReplyQuestion } from './ReplyAttempt';

/** The data that all steps of a reply use. Collected once, before the first step. */
export interface ReplyContext extends Readonly<
  Pick<ReplyGenerationInput, 'moments' | 'profile' | 'callbacks' | 'syncMultipleMessages'>
> {
  readonly attempt: ReplyAttempt;
  readonly chat: ChatReplyManager;
  readonly contact: Contact;
  readonly options: GenerateOptions & { idempotencyKey: string };
  readonly askModel: GetAiJsonFunction;
  /** Whether the role replies with the next part of a story, instead of chat messages. */
  readonly isStoryMode: boolean;
  /** The newest messages of the chat, up to the number that the role's settings allow. */
  readonly recentMessages: LocalMessage[];
  /** The user's last message in `recentMessages`. */
  readonly question: ReplyQuestion;
  readonly event?: EventToMentionInReply;
}

/** Reads the chat, and collects what the role's reply needs. Rejects if the reply was cancelled. */
export async function prepareReplyContext(
  attempt: ReplyAttempt,
  contact: Contact,
  input: ReplyGenerationInput,
  options: ReplyContext['options'],
): Promise<ReplyContext> {
  const { moments, profile, callbacks, syncMultipleMessages, askModel } = input;
  const { allMsgs, newMsgs = [], extraSystemPrompt } = options;
  const chat = getActiveChatReplies(contact.id);
  const isStoryMode = isImmersiveRoleplayEnabled(contact.id);
  const recentMessages = await attempt.rejectIfCancelled(
    readRecentMessages(contact, allMsgs ?? [...input.messages, ...newMsgs], options),
  );
  const question = recentMessages.findLast(({ role }) => role === 'user');
  const event = findEventToMentionInReply(chat, contact, question, extraSystemPrompt);
  return {
    attempt,
    chat,
    contact,
    options,
    moments,
    profile,
    callbacks,
    syncMultipleMessages,
    askModel: askModel ?? getAiJson,
    isStoryMode,
    recentMessages,
    question: { id: question?.id, isCancelledByRecall: event === undefined },
    event,
  };
}
