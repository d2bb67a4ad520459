import {
  EMPTY_REPLY_ERROR_TEXT,
  UNREADABLE_REPLY_ERROR_TEXT,
} from '@/ai/pipeline/run/replyFailure';
import { removeCodeFencesAndEscapes } from '@/ai/reply/removeCodeFencesAndEscapes';
import { logger } from '@/core/diagnostics';
import { toOneLine } from '../memories';
import { parseDirectorResponse } from './parseDirectorResponse';
import { parseReplyLinesWithSpeakerNames } from './parseReplyLinesWithSpeakerNames';
import { sanitizeDirectorOutput } from './sanitizeDirectorOutput';
import type { GroupDirectorOutput, GroupMemberIdAndName } from './types';

/**
 * Thrown when a reply cannot be shown. `message` is for the user and may contain the whole reply,
 * so logs and analytics may use only `kind`.
 */
export class GroupReplyError extends Error {
  override readonly name = 'GroupReplyError';

  constructor(
    readonly kind: 'empty' | 'unparsable' | 'no_turns',
    message: string,
  ) {
    super(message);
  }
}

const toGroupParseError = (cause: unknown, reply: string): GroupReplyError =>
  new GroupReplyError(
    'unparsable',
    `解析失败: ${cause instanceof Error ? cause.message : '未知错误'}\n\n原始内容: ${reply}`,
  );

/**
 * Whether a text contains an incomplete reply in XML or JSON, which must not be shown to the user.
 */
const isBrokenMarkup = (text: string): boolean =>
  /^<\/?[a-z!?]|<\/?(?:response|turn|sentence|memory|memories)\b|[{[]\s*["'{]/i.test(text);

/**
 * Parses a reply that is plain text instead of XML or JSON. If the lines do not begin with the
 * names of members, the first member says the whole text.
 */
function buildPlainTextFallbackOutput(
  text: string,
  members: readonly GroupMemberIdAndName[],
): GroupDirectorOutput | null {
  const speakerId = members[0]?.roleId;
  if (!speakerId) return null;
  const linesWithSpeakers = parseReplyLinesWithSpeakerNames(text, members);
  if (linesWithSpeakers.turns.length > 0) return linesWithSpeakers;
  if (isBrokenMarkup(text)) return null;
  return { turns: [{ speakerId, sentences: [toOneLine(text)] }], memories: [] };
}

/**
 * Parses the model's reply into the turns and memories of a round. Throws a `GroupReplyError` if
 * there is nothing to show.
 */
export function parseGroupChatReply(
  reply: string,
  members: readonly GroupMemberIdAndName[],
  extractMemories: boolean,
): GroupDirectorOutput {
  const answer = removeCodeFencesAndEscapes(reply);
  if (!answer) throw new GroupReplyError('empty', EMPTY_REPLY_ERROR_TEXT);
  const readPlainText = () => buildPlainTextFallbackOutput(answer, members);

  let output: GroupDirectorOutput;
  try {
    output = sanitizeDirectorOutput(parseDirectorResponse(answer), members);
  } catch (error) {
    const plainText = readPlainText();
    if (plainText) return plainText;
    logger.warning('[group] runGroupRound XML parse failed', { length: reply.length });
    throw toGroupParseError(error, reply);
  }
  if (output.turns.length > 0) return extractMemories ? output : { ...output, memories: [] };
  const plainText = readPlainText();
  if (plainText) return plainText;
  throw new GroupReplyError('no_turns', UNREADABLE_REPLY_ERROR_TEXT);
}
