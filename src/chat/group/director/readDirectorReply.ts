import { EMPTY_REPLY, UNREADABLE_REPLY } from '@/ai/pipeline/run/replyFailure';
import { getAnswer } from '@/ai/reply/getAnswer';
import { logger } from '@/core/diagnostics';
import { toOneLine } from '../memories';
import { parseDirectorResponse } from './parseDirectorResponse';
import { readScript } from './readScript';
import { sanitizeDirectorOutput } from './sanitizeDirectorOutput';
import type { GroupDirectorOutput, RoundMember } from './types';

/**
 * A reply that cannot be shown. The message is for the user and may hold the whole reply, so logs
 * and analytics get the kind instead.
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

/** A broken reply in the asked form, or in JSON, is not speech, nor is one with a word before it. */
const isMarkup = (text: string): boolean =>
  /^<\/?[a-z!?]|<\/?(?:response|turn|sentence|memory|memories)\b|[{[]\s*["'{]/i.test(text);

/** A model that just talks speaks for the first member, unless it says who speaks. */
function buildPlainTextFallbackOutput(
  text: string,
  members: readonly RoundMember[],
): GroupDirectorOutput | null {
  const speakerId = members[0]?.roleId;
  if (!speakerId) return null;
  const script = readScript(text, members);
  if (script.turns.length > 0) return script;
  if (isMarkup(text)) return null;
  return { turns: [{ speakerId, sentences: [toOneLine(text)] }], memories: [] };
}

/** Who says what in a round, and what they remember of it. */
export function readDirectorReply(
  reply: string,
  members: readonly RoundMember[],
  extractMemories: boolean,
): GroupDirectorOutput {
  const answer = getAnswer(reply);
  if (!answer) throw new GroupReplyError('empty', EMPTY_REPLY);
  const asSpeech = () => buildPlainTextFallbackOutput(answer, members);

  let output: GroupDirectorOutput;
  try {
    output = sanitizeDirectorOutput(parseDirectorResponse(answer), members);
  } catch (error) {
    const speech = asSpeech();
    if (speech) return speech;
    logger.warning('[group] runGroupRound XML parse failed', { length: reply.length });
    throw toGroupParseError(error, reply);
  }
  if (output.turns.length > 0) return extractMemories ? output : { ...output, memories: [] };
  const speech = asSpeech();
  if (speech) return speech;
  throw new GroupReplyError('no_turns', UNREADABLE_REPLY);
}
