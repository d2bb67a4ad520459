import type { UserRecalledMessageAction } from '@/model';
import { formatRecalledPreview } from './recallPreview';

interface RecallSummary {
  action: Pick<UserRecalledMessageAction, 'recallState' | 'originalPayload'>;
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
      ? `撤回了一条消息，你在撤回前已经看到了内容：${formatRecalledPreview(action.originalPayload)}`
      : '撤回了一条消息，你没有看到被撤回的具体内容';
  return `(${actorLabel}${event})`;
}
