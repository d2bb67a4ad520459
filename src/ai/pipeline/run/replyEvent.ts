import { atomStore, pendingBubbleChangeAtom, type PendingBubbleChange } from '@/core/state';
import {
  parseMessageContent,
  type Contact,
  type LocalMessage,
  type ParsedMessageContent,
} from '@/model';
import { buildBubbleChangePrompt } from '../../prompt/bubbleChangePrompt';
import { buildRecallReactionPrompt, parseUserRecalledMessageAction } from '../../recall/userRecall';
import type { ChatReplyManager } from './ChatReplyManager';

/** An event to which the role reacts in its reply, such as a recalled message. */
export interface EventToMentionInReply {
  /** The description of the event for the model. */
  prompt: string;
  bubbleChange?: PendingBubbleChange;
}

const MESSAGE_TYPES_WITH_WORDS: ParsedMessageContent['type'][] = ['text', 'user_voice'];

/**
 * Returns the event that the role should mention in its reply, if any. An event from the caller
 * (`givenPrompt`) takes precedence over all others.
 */
export function findEventToMentionInReply(
  chat: ChatReplyManager,
  contact: Contact,
  question: LocalMessage | undefined,
  givenPrompt: string | undefined,
): EventToMentionInReply | undefined {
  if (givenPrompt) return { prompt: givenPrompt };
  if (!question) return undefined;

  // If the user recalled the message before the role read it, ordinary replies to the message are
  // cancelled. Let the role react to the recall instead.
  const recall = parseUserRecalledMessageAction(question);
  if (recall && chat.isRecalled(question.id)) {
    return { prompt: buildRecallReactionPrompt(recall) };
  }

  // If the user has changed the design of the chat bubbles, let the role mention this, but only in
  // reply to a text or a voice message.
  const bubbleChange = atomStore.get(pendingBubbleChangeAtom);
  const isStatement = MESSAGE_TYPES_WITH_WORDS.includes(parseMessageContent(question.content).type);
  if (isStatement && bubbleChange?.contactId === contact.id) {
    return { prompt: buildBubbleChangePrompt(bubbleChange), bubbleChange };
  }
  return undefined;
}

/**
 * Ensures that only one prompt mentions a new design of the chat bubbles, even if this prompt gets
 * no reply. So call this before sending the prompt.
 */
export function stopMentioningEvent({ bubbleChange }: EventToMentionInReply): void {
  // If the user has chosen another bubble design in the meantime, do not clear it, because the next
  // prompt must mention the newer design.
  const isNewest = atomStore.get(pendingBubbleChangeAtom) === bubbleChange;
  if (bubbleChange && isNewest) atomStore.set(pendingBubbleChangeAtom, null);
}
