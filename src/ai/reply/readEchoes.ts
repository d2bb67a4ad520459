import { HABITS } from './habits';
import type { ReplyAction } from './replyAction';

const { echo, echoedSticker, echoedTap } = HABITS;

/**
 * Splits a text at lines that the model has copied from the history in its prompt, such as
 * "(你拍了拍对方)" (you nudged the user). Turns stickers and nudges into actions, and removes all other
 * such lines.
 */
export function readEchoes(action: ReplyAction): ReplyAction | readonly ReplyAction[] {
  const { type, content } = action;
  if (type !== 'text' || typeof content !== 'string' || !echo.pattern.test(content)) return action;
  // The pattern has a capturing group, so every second part is a copied line.
  return content
    .split(echo.pattern)
    .flatMap((part, index) => (index % 2 === 0 ? { type, content: part.trim() } : readEcho(part)));
}

function readEcho(line: string): ReplyAction[] {
  const stickerName = echoedSticker.pattern.exec(line)?.[1];
  if (stickerName) return [{ type: 'sticker', name: stickerName }];
  const suffix = echoedTap.pattern.exec(line)?.[1];
  return suffix === undefined ? [] : [{ type: 'tap', suffix }];
}
