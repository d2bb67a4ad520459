import { logger } from '@/core/diagnostics';
import { isImmersiveRoleplayEnabled } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { getAiJson, type RequestCompletionFunction } from '../../jobs/completionJob';
import { getFrequencySettings } from '../../prompt/frequency';
import { transformMessagesForAI } from '../../prompt/history/transformMessagesForAI';
import { DEFAULT_MEMORY_COUNT } from '../delivery/chatConstants';
import { isAwaitingModeration } from '../delivery/isAwaitingModeration';
import { normalizeInterruptedImageUploads } from '../interruptedUploads';
import type { GenerateOptions, ReplyInput } from '../types';
import { getGenerationTriggerUserMessageId } from './generationGuard';
import { findReplyEvent, type ReplyEvent } from './replyEvent';
import type { ReplyRun } from './ReplyRun';

/** The inputs of a reply. They are read once, when the reply is requested, and never change. */
export interface ReplyContext {
  readonly run: ReplyRun;
  readonly contact: Contact;
  readonly input: ReplyInput;
  readonly options: GenerateOptions;
  readonly askModel: RequestCompletionFunction;
  /** Whether the chat is in story mode, in which the role writes the next part of a story. */
  readonly isImmersive: boolean;
  /** The newest messages of the chat, up to the number that the role's settings allow. */
  readonly recentMessages: LocalMessage[];
  readonly event?: ReplyEvent;
}

/**
 * Reads the chat, and determines the message or event to which the role replies. Rejects if the
 * reply was cancelled.
 */
export async function readReplyContext(
  run: ReplyRun,
  contact: Contact,
  input: ReplyInput,
  options: GenerateOptions,
): Promise<ReplyContext> {
  const isImmersive = isImmersiveRoleplayEnabled(contact.id);
  const recentMessages = await run.rejectIfCancelled(
    readRecentMessages(contact, input.messages, options),
  );
  const questionId = getGenerationTriggerUserMessageId(recentMessages);
  const question = recentMessages.find(({ id }) => id === questionId);
  const event = findReplyEvent(run.chat, contact, question, options.extraSystemPrompt);
  run.setQuestion(questionId, event !== undefined);
  return {
    run,
    contact,
    input,
    options,
    askModel: input.askModel ?? getAiJson,
    isImmersive,
    recentMessages,
    event,
  };
}

/**
 * Returns the newest messages of a chat, up to the number that the role's settings allow. The open
 * chat may show only old messages, so newer messages are read from the database. If a message
 * exists in the chat and in the database, uses the version in the chat. Never rejects.
 */
export async function readRecentMessages(
  { id, memoryCount }: Contact,
  shown: readonly LocalMessage[],
  { allMsgs, newMsgs = [], replaces, questionId }: GenerateOptions,
): Promise<LocalMessage[]> {
  const limit = memoryCount || DEFAULT_MEMORY_COUNT;
  const givenMessages = allMsgs ?? [...shown, ...newMsgs];
  // If the reply replaces an earlier reply, the prompt must not contain any later messages. In this
  // case, `givenMessages` ends with the message to answer, so read only the messages before it.
  const beforeId = replaces ? givenMessages.at(-1)?.id : undefined;
  const stored = await readStoredMessages(id, { limit, beforeId });
  const messages = new Map([...stored, ...givenMessages].map((message) => [message.id, message]));
  replaces?.forEach((replaced) => messages.delete(replaced.id));
  return selectMessagesForReply([...messages.values()], questionId).slice(-limit);
}

/**
 * Returns the messages that a reply may refer to, oldest first. Leaves out the messages that the
 * user has sent after the message to answer (`questionId`), because they get separate replies.
 */
function selectMessagesForReply(messages: LocalMessage[], questionId?: string): LocalMessage[] {
  const question = messages.find(({ id }) => id === questionId);
  const askedAt = question?.createdAt || Infinity;
  return messages
    .filter((message) => !isAwaitingModeration(message))
    .filter(({ role, createdAt }) => role !== 'user' || createdAt <= askedAt)
    .sort((a, b) => a.createdAt - b.createdAt);
}

async function readStoredMessages(
  chatId: string,
  options: { limit: number; beforeId?: string },
): Promise<LocalMessage[]> {
  if (!shouldUseDatabase(chatId)) return [];
  try {
    const stored = await MessageRepository.getMessages(chatId, options);
    return normalizeInterruptedImageUploads(stored).updatedMessages;
  } catch (error) {
    // If the database fails, continue with the messages that the chat shows.
    logger.error('Failed to read the messages of a chat:', error);
    return [];
  }
}

/**
 * Returns the messages for the role's prompts. Leaves out messages that were recalled before the
 * role had read them.
 */
export const getMessagesKnownToRole = ({
  recentMessages,
  contact,
  input,
}: ReplyContext): LocalMessage[] =>
  transformMessagesForAI(recentMessages, getFrequencySettings(contact), {
    profileUserId: input.profile.id,
    contactUserId: contact.id,
  });

/** Formats messages as lines of text, for prompts that ask for a decision. */
export const formatMessagesAsLines = (messages: readonly LocalMessage[]): string =>
  messages.map(({ role, content }) => `${role}: ${content}`).join('\n');
