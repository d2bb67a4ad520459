import { tryParse } from '@/core/app';
import type { ReplyShape } from './aiFixJson';
import { checkActions } from './checkActions';
import { gatherActions } from './gatherActions';
import { getAnswer } from './getAnswer';
import { HABITS } from './habits';
import { isMisread } from './isMisread';
import { parseJson } from './parseJson';
import type { ParsedAiResponse, ReplyAction } from './replyAction';
import { parseAmongWords } from './robustParseToArray';
import { withoutMarkup } from './withoutMarkup';
import { withoutSpeaker } from './withoutSpeaker';

interface ReadReplyOptions {
  /** The role's name, which some models write before its words, as in a script. */
  name?: string;
  /** In this turn the role was also asked to think and reflect. */
  isAsyncTurn?: boolean;
  /** Has a model rewrite what cannot be read. Without it, such a reply stays unread. */
  repair?: (shape: ReplyShape) => Promise<string>;
}

/** None of speech that only holds such a thing. */
const parseLooseJson = (answer: string) =>
  parseAmongWords(HABITS.form.pattern.test(answer) ? answer : '');

/** What of these values a role can do, if there is anything to see of it. */
function act(values: unknown[]): ParsedAiResponse | undefined {
  const parsed = gatherActions(values);
  const messages = checkActions(parsed.messages);
  return messages.length > 0 ? { ...parsed, messages } : undefined;
}

const isSpoken = ({ type }: ReplyAction): boolean =>
  ['text', 'voice_message', 'recalled_message'].includes(type);

const isLeftover = (piece: unknown): boolean =>
  typeof piece === 'string' && HABITS.leftover.pattern.test(piece);

/** Words around JSON speak of it. Where it only has the role do something, they are the role's. */
function actAmongWords({ values, all }: ReturnType<typeof parseAmongWords>) {
  const reply = act(values);
  if (!reply || reply.messages.some(isSpoken) || all.some(isLeftover)) return reply;
  return act(all);
}

interface Reading {
  reply?: ParsedAiResponse;
  isSpeech?: boolean;
  /** It may have another meaning. */
  isGuess?: boolean;
}

/** The readings of an answer, in their order. The first by which the role does something holds. */
function read(answer: string, actOn = actAmongWords): Reading {
  const json = answer.replace(HABITS.dottedThousands.pattern, '$1"$2"');

  // JSON, as it was asked for.
  const asAsked = act(parseJson(json));
  if (asAsked) return { reply: asAsked };

  // Plain words.
  const pieces = parseLooseJson(json);
  if (pieces.values.length === 0) return { reply: act([answer]), isSpeech: true };

  // JSON, as people write it. What was cut off is left out, unless there is nothing else.
  const asMeant = actOn(pieces) ?? actOn(parseLooseJson(`${json}"`));

  // What is only a guess may be rewritten by a model, and is read once more.
  return { reply: asMeant, isGuess: !asMeant || pieces.values.some(isMisread) };
}

async function readOrRepair(
  written: string,
  { isAsyncTurn = false, repair }: ReadReplyOptions,
): Promise<ParsedAiResponse | undefined> {
  const { reply, isGuess } = read(getAnswer(written));
  if (!repair || !isGuess) return reply;
  const repaired = await repair(isAsyncTurn ? 'async-object' : 'action-array').catch((error) => {
    if (!reply) throw error;
    return '';
  });
  // Its words are not the role's: they say what the model has mended, or why it has not.
  const mended = read(getAnswer(repaired), ({ values }) => act(values));
  return (!mended.isSpeech && mended.reply) || reply;
}

/**
 * What a model answered with, or nothing when it says nothing that a role can do. An answer that
 * cannot be read, or only by guessing, is rewritten by a model, once.
 */
export async function readReply(
  reply: string,
  options: ReadReplyOptions = {},
): Promise<ParsedAiResponse | undefined> {
  const { name = '' } = options;
  const parsed = await readOrRepair(reply, options);
  if (!parsed) return undefined;
  const messages = parsed.messages.map((action) => {
    const { content } = action;
    const words = typeof content === 'string' ? withoutSpeaker(content, name) : content;
    return words === content ? action : { ...action, content: words };
  });
  return { ...parsed, messages };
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
