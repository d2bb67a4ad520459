import { HABITS } from './habits';
import type { ReplyAction } from './replyAction';

const { echo, echoedSticker, echoedTap } = HABITS;

/** What a line like those of the prompt means, where a role can do that without more. */
function readEcho(line: string): ReplyAction[] {
  const sticker = echoedSticker.pattern.exec(line)?.[1];
  if (sticker) return [{ type: 'sticker', name: sticker }];
  const suffix = echoedTap.pattern.exec(line)?.[1];
  return suffix === undefined ? [] : [{ type: 'tap', suffix }];
}

/** A text without lines of the prompt, and what the role does in place of them. */
export function readEchoes(action: ReplyAction): ReplyAction | readonly ReplyAction[] {
  const { type, content } = action;
  if (type !== 'text' || typeof content !== 'string' || !echo.pattern.test(content)) return action;
  return content
    .split(echo.pattern)
    .flatMap((part, index) => (index % 2 === 0 ? { type, content: part.trim() } : readEcho(part)));
}
