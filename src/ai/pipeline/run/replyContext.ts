import { logger } from '@/core/diagnostics';
import {
  isImmersiveRoleplayEnabled,
  pendingBubbleChangeAtom,
  store,
  type PendingBubbleChange,
} from '@/core/state';
import { parseMessageContent, type Contact, type LocalMessage, type StoredAction } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { getAiJson, type RequestCompletionFunction } from '../../jobs/completionJob';
import { buildBubbleChangePrompt } from '../../prompt/bubbleChangePrompt';
import { getFrequencySettings } from '../../prompt/frequency';
import { transformMessagesForAI } from '../../prompt/history/transformMessagesForAI';
import { buildRecallReactionPrompt, parseUserRecalledMessageAction } from '../../recall/userRecall';
import { DEFAULT_MEMORY_COUNT } from '../delivery/chatConstants';
import { isAwaitingModeration } from '../delivery/isAwaitingModeration';
import { normalizeInterruptedImageUploads } from '../interruptedUploads';
import type { GenerateOptions, ReplyInput } from '../types';
import { getGenerationTriggerUserMessageId } from './generationGuard';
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

/** An event to which the role reacts in its reply, such as a recalled message. */
interface ReplyEvent {
  /** The description of the event for the model. */
  prompt: string;
  bubbleChange?: PendingBubbleChange;
}

/**
 * Reads the chat, and determines the message or event to which the role replies. Rejects if the
 * reply has become unwanted.
 */
export async function readReplyContext(
  run: ReplyRun,
  contact: Contact,
  input: ReplyInput,
  options: GenerateOptions,
): Promise<ReplyContext> {
  const isImmersive = isImmersiveRoleplayEnabled(contact.id);
  const recentMessages = await run.rejectIfUnwanted(
    readRecentMessages(contact, input.messages, options),
  );
  const questionId = getGenerationTriggerUserMessageId(recentMessages);
  const question = recentMessages.find(({ id }) => id === questionId);
  const event = findReplyEvent(run, contact, question, options.extraSystemPrompt);
  run.questionId = questionId;
  run.triggerId = event ? undefined : questionId;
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

const SPOKEN_MESSAGE_TYPES: StoredAction['type'][] = ['text', 'user_voice'];

function findReplyEvent(
  { id, chat }: ReplyRun,
  contact: Contact,
  question: LocalMessage | undefined,
  givenPrompt: string | undefined,
): ReplyEvent | undefined {
  if (givenPrompt) return { prompt: givenPrompt };
  if (!question) return undefined;

  // A recall cancels all replies to the question, so request a reaction to the recall instead. If
  // the recall is still in progress, another reaction follows and replaces this one.
  const recall = parseUserRecalledMessageAction(question);
  if (recall && chat.isStopped({ id, triggerId: question.id })) {
    return { prompt: buildRecallReactionPrompt(recall) };
  }

  // Roles mention the new design of the chat bubbles only in reply to a text or a voice message.
  const bubbleChange = store.get(pendingBubbleChangeAtom);
  const isStatement = SPOKEN_MESSAGE_TYPES.includes(parseMessageContent(question.content).type);
  if (isStatement && bubbleChange?.contactId === contact.id) {
    return { prompt: buildBubbleChangePrompt(bubbleChange), bubbleChange };
  }
  return undefined;
}

/**
 * Returns the newest messages of a chat, up to the number that the role's settings allow. An open
 * chat may show only an older page, so messages from the database are added. If a message is in
 * both places, the version in the chat is used. Never rejects.
 */
export async function readRecentMessages(
  { id, memoryCount }: Contact,
  shown: readonly LocalMessage[],
  { allMsgs, newMsgs = [], replaces, questionId }: GenerateOptions,
): Promise<LocalMessage[]> {
  const limit = memoryCount || DEFAULT_MEMORY_COUNT;
  const givenMessages = allMsgs ?? [...shown, ...newMsgs];
  // If the new reply replaces an earlier reply, leave out all messages after the question.
  const question = replaces && givenMessages.at(-1);
  const stored = await readStoredMessages(id, { limit, beforeId: question?.id });
  const messages = new Map([...stored, ...givenMessages].map((message) => [message.id, message]));
  replaces?.forEach((replaced) => messages.delete(replaced.id));
  // Leave out the user's messages after the question, which get separate replies.
  const askedAt = (questionId && messages.get(questionId)?.createdAt) || Infinity;
  return [...messages.values()]
    .filter((message) => !isAwaitingModeration(message))
    .filter(({ role, createdAt }) => role !== 'user' || createdAt <= askedAt)
    .sort((a, b) => a.createdAt - b.createdAt)
    .slice(-limit);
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
    // If the database fails, the prompt contains only the messages that the chat shows.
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
