import { getServerTime } from '@/core/api/serverTime';
import { getStringOrEmpty, tryParse } from '@/core/app';
import { getMessageKindsWith, type LocalMessage, type MessageRecalledByUser } from '@/model';
import { formatRecallablePayloadPreview } from './recallPreview';

/** The time limit for recalling a message after sending it. */
export const MESSAGE_RECALL_WINDOW_MS = 120_000;
/** The probability that the role had read a message before the user recalled it. */
export const MESSAGE_RECALL_SEEN_PROBABILITY = 0.6;

/** The content of the user's message before the recall. */
type RecalledMessageContent = MessageRecalledByUser['originalPayload'];

interface MessageRecallCheckResult {
  canRecall: boolean;
  reason:
    'not_user_message' | 'already_recalled' | 'unsupported_type' | 'expired' | 'processing' | 'ok';
  normalizedPayload?: RecalledMessageContent;
}

const MESSAGE_KINDS_USER_CAN_RECALL = getMessageKindsWith('isRecallableByUser');
/**
 * The user cannot recall an image or a recording that has one of these states. The upload or the
 * analysis by the AI is then still running or has failed.
 */
const MEDIA_STATUSES_BLOCKING_RECALL = ['uploading', 'recognizing', 'failed'];

/**
 * Returns the content of a message in a uniform format, or null if the user cannot recall this kind
 * of message.
 */
export function normalizeRecallablePayload(content: string): RecalledMessageContent | null {
  const storedContent = tryParse(content) as Partial<Record<string, unknown>> | null | undefined;
  if (typeof storedContent !== 'object' || storedContent === null) return { type: 'text', content };
  if (!MESSAGE_KINDS_USER_CAN_RECALL.has(storedContent.type as string)) return null;
  if (storedContent.type !== 'text') return storedContent as RecalledMessageContent;
  const { content: text, quotedMessage } = storedContent;
  return {
    type: 'text',
    content: getStringOrEmpty(text),
    ...(quotedMessage ? { quotedMessage } : {}),
  };
}

export const isRecallMessageAction = (value: unknown): boolean =>
  (value as { type?: unknown } | null | undefined)?.type === 'recalled_message';

/** Returns whether the user can recall a message now, and the reason if not. */
export function getRecallEligibility(
  { role, isRecalled, content, createdAt }: LocalMessage,
  now = getServerTime(),
): MessageRecallCheckResult {
  const refuse = (reason: MessageRecallCheckResult['reason']) => ({ canRecall: false, reason });
  if (role !== 'user') return refuse('not_user_message');
  if (isRecalled || isRecallMessageAction(tryParse(content))) return refuse('already_recalled');
  const normalizedPayload = normalizeRecallablePayload(content);
  if (!normalizedPayload) return refuse('unsupported_type');
  if (now - createdAt > MESSAGE_RECALL_WINDOW_MS) {
    return { ...refuse('expired'), normalizedPayload };
  }
  const isProcessing =
    'status' in normalizedPayload &&
    MEDIA_STATUSES_BLOCKING_RECALL.includes(normalizedPayload.status!);
  if (isProcessing) return { ...refuse('processing'), normalizedPayload };
  return { canRecall: true, reason: 'ok', normalizedPayload };
}

/**
 * Builds the content that replaces a recalled message. Returns null if the message cannot be
 * recalled.
 */
export function buildRecalledMessageAction({
  message,
  recallState,
  recalledAt = getServerTime(),
}: {
  message: LocalMessage;
  recallState: MessageRecalledByUser['recallState'];
  recalledAt?: number;
}): MessageRecalledByUser | null {
  const { canRecall, normalizedPayload } = getRecallEligibility(message, recalledAt);
  if (!canRecall || !normalizedPayload) return null;
  return {
    type: 'recalled_message',
    originalType: normalizedPayload.type,
    originalPayload: normalizedPayload,
    recallState,
    recalledAt,
  };
}

/**
 * Returns the details of a recall by the user, or null if there was none. For recalls on another
 * device, assumes that the role had read the message, because the server does not store this.
 */
export function parseUserRecalledMessageAction(
  message: LocalMessage,
): MessageRecalledByUser | null {
  if (message.role !== 'user') return null;
  // Recalled messages are rare, and each prompt checks many messages, so parse only if necessary.
  const storedContent = message.content.includes('recalled_message')
    ? tryParse(message.content)
    : null;
  if (isRecallMessageAction(storedContent)) {
    const action = storedContent as { source?: string };
    return action.source === 'assistant_generated' ? null : (action as MessageRecalledByUser);
  }
  const payload = message.isRecalled ? normalizeRecallablePayload(message.content) : null;
  if (!payload) return null;
  return {
    type: 'recalled_message',
    source: 'user_manual',
    originalType: payload.type,
    originalPayload: payload,
    recallState: 'seen',
    recalledAt: message.createdAt,
  };
}

export const isUserMessageRecalled = (message: LocalMessage): boolean =>
  message.role === 'user' && (!!message.isRecalled || !!parseUserRecalledMessageAction(message));

type RecalledMessageDetails = Pick<MessageRecalledByUser, 'recallState' | 'originalPayload'>;

interface RecalledMessageSummaryInput {
  action: RecalledMessageDetails;
  /** How the summary refers to the person who has recalled the message. */
  actorLabel: string;
  includeSeenContent: boolean;
}

/**
 * Describes a recalled message for the role's prompt. Includes the message's content only if the
 * role had read it.
 */
export function buildRecalledMessageSummary({
  action,
  actorLabel,
  includeSeenContent,
}: RecalledMessageSummaryInput): string {
  const event =
    action.recallState === 'seen' && includeSeenContent
      ? `撤回了一条消息，你在撤回前已经看到了内容：${formatRecallablePayloadPreview(action.originalPayload)}`
      : '撤回了一条消息，你没有看到被撤回的具体内容';
  return `(${actorLabel}${event})`;
}

/** Builds a prompt that makes the role react to a message that the user has recalled. */
export const buildRecallReactionPrompt = ({
  recallState,
  originalPayload,
}: RecalledMessageDetails): string =>
  recallState === 'seen'
    ? `补充事件：用户刚刚撤回了自己发送的一条消息。你在撤回之前已经看到了内容，内容是：${formatRecallablePayloadPreview(originalPayload)}。你也知道对方撤回了它。请围绕“你看到了这条消息，而对方又把它撤回了”这件事自然地回应。`
    : '补充事件：用户刚刚撤回了自己发送的一条消息。你没有看到内容，只知道有一条消息被撤回了。请围绕“你不知道内容，但注意到了对方的撤回”这件事自然地回应。';
