import type { ReplyAction } from './replyAction';

/**
 * A prompt tells of stickers, taps, money and recalls in lines of their own, and some models answer
 * in such lines, too.
 */
const ECHO =
  /^ *(\[(?:貼圖|当前时间|系统指令)：[^\]\n]*\]|\((?:你(?:拍了拍|发送了|撤回了|向对方|接收了|退还了)|对方)[^\n]*\)) *$/m;

/** What a line like those of the prompt means, where a role can do that without more. */
function readEcho(line: string): ReplyAction[] {
  const sticker = /^\[貼圖：(.+)\]$/.exec(line)?.[1];
  if (sticker) return [{ type: 'sticker', name: sticker }];
  const suffix = /^\(你拍了拍对方(.*)\)$/.exec(line)?.[1];
  return suffix === undefined ? [] : [{ type: 'tap', suffix }];
}

/** A text without lines of the prompt, and what the role does in place of them. */
export function readEchoes(action: ReplyAction): ReplyAction | readonly ReplyAction[] {
  const { type, content } = action;
  if (type !== 'text' || typeof content !== 'string' || !ECHO.test(content)) return action;
  return content
    .split(ECHO)
    .flatMap((part, index) => (index % 2 === 0 ? { type, content: part.trim() } : readEcho(part)));
}
