import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';
import type { RoleAction } from './replyAction';

const { copiedPromptLine, copiedSticker, copiedNudge } = REPAIRABLE_REPLY_FORMAT_ERRORS;

/**
 * Removes lines that the model has copied from the chat history in its prompt. Copied lines about
 * stickers and the role's own nudges become actions instead.
 */
export function replaceLinesCopiedFromHistory(
  action: RoleAction,
): RoleAction | readonly RoleAction[] {
  const { type, content } = action;
  if (type !== 'text' || typeof content !== 'string') return action;
  if (!copiedPromptLine.pattern.test(content)) return action;
  // The pattern has a capturing group, so `split` returns the copied lines at odd positions.
  return content
    .split(copiedPromptLine.pattern)
    .flatMap((part, index) =>
      index % 2 === 0 ? { type, content: part.trim() } : convertHistoryLineToActions(part),
    );
}

function convertHistoryLineToActions(line: string): RoleAction[] {
  const stickerName = copiedSticker.pattern.exec(line)?.[1];
  if (stickerName) return [{ type: 'sticker', name: stickerName }];
  const suffix = copiedNudge.pattern.exec(line)?.[1];
  return suffix === undefined ? [] : [{ type: 'tap', suffix }];
}
