import { getServerTime } from '@/core/api/serverTime';
import { toText, tryParse } from '@/core/app';
import { kindsThat, type LocalMessage, type UserRecalledMessageAction } from '@/model';
import { formatRecallablePayloadPreview } from './recallPreview';

/** For how long after sending a message its user may take it back, this moment included. */
export const MESSAGE_RECALL_WINDOW_MS = 120_000;
/** How likely the role had already read the message. */
export const MESSAGE_RECALL_SEEN_PROBABILITY = 0.6;

/** A message of the user as it was before it was taken back. */
type RecallablePayload = UserRecalledMessageAction['originalPayload'];

interface RecallEligibility {
  canRecall: boolean;
  reason:
    'not_user_message' | 'already_recalled' | 'unsupported_type' | 'expired' | 'processing' | 'ok';
  normalizedPayload?: RecallablePayload;
}

const RECALLABLE = kindsThat('isRecallableByUser');
/** An image or a recording can be taken back once it is understood. */
const IN_WORK = ['uploading', 'recognizing', 'failed'];

/** What a stored content says, if that can be taken back. */
export function normalizeRecallablePayload(content: string): RecallablePayload | null {
  const stored = tryParse(content) as Partial<Record<string, unknown>> | null | undefined;
  if (typeof stored !== 'object' || stored === null) return { type: 'text', content };
  if (!RECALLABLE.has(stored.type as string)) return null;
  if (stored.type !== 'text') return stored as RecallablePayload;
  const { content: words, quotedMessage } = stored;
  return {
    type: 'text',
    content: toText(words),
    ...(quotedMessage ? { quotedMessage } : {}),
  };
}

export const isRecallMessageAction = (value: unknown): boolean =>
  (value as { type?: unknown } | null | undefined)?.type === 'recalled_message';

/** Whether the user can take a message back now, and if not, why. */
export function getRecallEligibility(
  { role, isRecalled, content, createdAt }: LocalMessage,
  now = getServerTime(),
): RecallEligibility {
  const refuse = (reason: RecallEligibility['reason']) => ({ canRecall: false, reason });
  if (role !== 'user') return refuse('not_user_message');
  if (isRecalled || isRecallMessageAction(tryParse(content))) return refuse('already_recalled');
  const normalizedPayload = normalizeRecallablePayload(content);
  if (!normalizedPayload) return refuse('unsupported_type');
  if (now - createdAt > MESSAGE_RECALL_WINDOW_MS) {
    return { ...refuse('expired'), normalizedPayload };
  }
  const isInWork = 'status' in normalizedPayload && IN_WORK.includes(normalizedPayload.status!);
  if (isInWork) return { ...refuse('processing'), normalizedPayload };
  return { canRecall: true, reason: 'ok', normalizedPayload };
}

/** The content that takes the place of a message that its user takes back. */
export function buildRecalledMessageAction({
  message,
  recallState,
  recalledAt = getServerTime(),
}: {
  message: LocalMessage;
  recallState: UserRecalledMessageAction['recallState'];
  recalledAt?: number;
}): UserRecalledMessageAction | null {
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
 * What the user took back. Of a message that was taken back on another device only the server's
 * mark tells, and nobody knows any more whether the role had read it: it counts as read.
 */
export function parseUserRecalledMessageAction(
  message: LocalMessage,
): UserRecalledMessageAction | null {
  if (message.role !== 'user') return null;
  // Few messages are recalls, and a prompt asks for each of its messages.
  const stored = message.content.includes('recalled_message') ? tryParse(message.content) : null;
  if (isRecallMessageAction(stored)) {
    const action = stored as { source?: string };
    return action.source === 'assistant_generated' ? null : (action as UserRecalledMessageAction);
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

type ToldRecall = Pick<UserRecalledMessageAction, 'recallState' | 'originalPayload'>;

interface RecallSummary {
  action: ToldRecall;
  /** Who took the message back, as the reader calls them. */
  actorLabel: string;
  includeSeenContent: boolean;
}

/** One line on a message that the user took back. */
export function buildRecalledMessageSummary({
  action,
  actorLabel,
  includeSeenContent,
}: RecallSummary): string {
  const event =
    action.recallState === 'seen' && includeSeenContent
      ? `撤回了一条消息，你在撤回前已经看到了内容：${formatRecallablePayloadPreview(action.originalPayload)}`
      : '撤回了一条消息，你没有看到被撤回的具体内容';
  return `(${actorLabel}${event})`;
}

/** Asks the role to react to what the user has just taken back. */
export const buildRecallReactionPrompt = ({ recallState, originalPayload }: ToldRecall): string =>
  recallState === 'seen'
    ? `补充事件：用户刚刚撤回了自己发送的一条消息。你在撤回之前已经看到了内容，内容是：${formatRecallablePayloadPreview(originalPayload)}。你也知道对方撤回了它。请围绕“你看到了这条消息，而对方又把它撤回了”这件事自然地回应。`
    : '补充事件：用户刚刚撤回了自己发送的一条消息。你没有看到内容，只知道有一条消息被撤回了。请围绕“你不知道内容，但注意到了对方的撤回”这件事自然地回应。';
