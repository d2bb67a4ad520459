import { tryParse } from '@/core/app';
import type { ReplyShape } from './aiFixJson';
import { checkActions } from './checkActions';
import { gatherActions } from './gatherActions';
import { getAnswer } from './getAnswer';
import { HABITS } from './habits';
import { isMisread } from './isMisread';
import { parseJson } from './parseJson';
import type { ParsedAiResponse, ReplyAction } from './replyAction';
import { parsePieces, robustParseToArray } from './robustParseToArray';
import { withoutMarkup } from './withoutMarkup';

interface ReadReplyOptions {
  /** The role's name, which some models write before its words, as in a script. */
  name?: string;
  /** In this turn the role was also asked to think and reflect. */
  isAsyncTurn?: boolean;
  /** Has a model rewrite what cannot be read. Without it, such a reply stays unread. */
  repair?: (shape: ReplyShape) => Promise<string>;
}

interface Reading {
  reply?: ParsedAiResponse;
  /** It may have another meaning. */
  isGuess?: boolean;
}

/** What of these values a role can do, if there is anything to see of it. */
function act(values: unknown[], name: string): ParsedAiResponse | undefined {
  const parsed = gatherActions(values);
  const messages = checkActions(parsed.messages, name);
  return messages.length > 0 ? { ...parsed, messages } : undefined;
}

/** What a role does by JSON, where it is as it was asked for. */
function readJson(json: string, name: string): ParsedAiResponse | undefined {
  const reply = act(parseJson(json), name);
  const hasMoney = reply?.messages.some(({ type }) => type === 'transfer');
  // JSON has taken fifty thousand for 50, if it was written as in Indonesia: 50.000.
  return hasMoney
    ? act(parseJson(json.replace(HABITS.dottedThousands.pattern, '$1"$2"')), name)
    : reply;
}

const hasWords = ({ type }: ReplyAction): boolean =>
  ['text', 'voice_message', 'recalled_message'].includes(type);

const isWords = (piece: unknown): piece is string => typeof piece === 'string';

const withoutLeftover = (pieces: unknown[]): unknown[] =>
  pieces
    .map((piece) => (isWords(piece) ? piece.replace(HABITS.leftover.pattern, '').trim() : piece))
    .filter((piece) => piece !== '');

/** The readings of an answer, in their order. The first by which the role does something holds. */
function read(answer: string, name = ''): Reading {
  // JSON, as it was asked for.
  const asAsked = readJson(answer, name);
  if (asAsked) return { reply: asAsked };

  // Plain words, also those that only hold something like JSON.
  const pieces = HABITS.form.pattern.test(answer) ? parsePieces(answer) : [];
  const values = pieces.filter((piece) => !isWords(piece));
  if (values.length === 0) return { reply: act([answer], name) };

  // JSON, as people write it. What was cut off is left out, unless there is nothing else.
  const asMeant = act(values, name) ?? act(robustParseToArray(`${answer}"`), name);
  const isGuess = !asMeant || values.some(isMisread);
  // Words around it speak of it. Where it has none of its own, they are the role's.
  if (asMeant?.messages.some(hasWords)) return { reply: asMeant, isGuess };
  return { reply: act(withoutLeftover(pieces), name) ?? asMeant, isGuess };
}

/**
 * What a model answered with, or nothing when it says nothing that a role can do. An answer that
 * cannot be read, or only by guessing, is rewritten by a model, once.
 */
export async function readReply(
  written: string,
  { name = '', isAsyncTurn = false, repair }: ReadReplyOptions = {},
): Promise<ParsedAiResponse | undefined> {
  const { reply, isGuess } = read(getAnswer(written), name);
  if (!repair || !isGuess) return reply;
  const repaired = await repair(isAsyncTurn ? 'async-object' : 'action-array').catch((error) => {
    if (!reply) throw error;
    return '';
  });
  // Its words are not the role's: they say what the model has mended, or why it has not.
  const json = getAnswer(repaired);
  return readJson(json, name) ?? act(robustParseToArray(json), name) ?? reply;
}

/** A piece of a story, for which plain words were asked. It may hold anything that a role reads. */
export function readStory(reply: string): string {
  const text = getAnswer(reply);
  const isJson = HABITS.action.pattern.test(text) || typeof tryParse(text) === 'object';
  const parts = (isJson ? read(text).reply?.messages : undefined)?.flatMap(({ content }) =>
    typeof content === 'string' ? content : [],
  );
  return parts?.join('\n\n') || withoutMarkup(text);
}
