import { getAnswer } from './getAnswer';
import { robustParseToArray } from './robustParseToArray';
import { preprocessRoleRecalledMessageFromAi } from './readRecall';
import { isReplyAction, type ParsedAiResponse, type ReplyAction } from './replyAction';

/** What models call the words of a role, beside the name that they were given. */
const MESSAGES = ['messages', 'actions', 'content', 'text', 'message', 'reply', 'response'];

function gatherMessages(value: unknown): ReplyAction[] {
  if (typeof value === 'string') return [{ type: 'text', content: value }];
  if (Array.isArray(value)) return value.flatMap(gatherMessages);
  if (isReplyAction(value)) return [value];
  return Object.entries(value ?? {}).flatMap(([name, held]) =>
    MESSAGES.includes(name) ? gatherMessages(held) : [],
  );
}

const gatherActions = (values: unknown[], name: 'thoughts' | 'reflection'): ReplyAction[] =>
  values.flatMap((value) => {
    const actions = (value as Partial<Record<string, unknown>> | undefined)?.[name];
    return Array.isArray(actions) ? actions.filter(isReplyAction) : [];
  });

/** Most replies are as they were asked for, and a long one is not to be felt. */
function parseWhole(reply: string): unknown[] {
  try {
    return /^\s*[[{]/.test(reply) ? [JSON.parse(reply)] : [];
  } catch {
    return [];
  }
}

/** The whole answer stands in brackets, as far as it goes, or one of these fields in it. */
const HAS_FORM = new RegExp(
  [
    String.raw`^[[{][^]*[\]}]["\s]*$`,
    String.raw`^[[{](?:[^]*[\]}]\s*,\s*["{[])?[^\]}]*$`,
    String.raw`["“”'‘’{]\s*(?:type|messages)\b`,
  ].join('|'),
);

/** The values of a reply in some form of JSON, and none of speech that only holds such a thing. */
export const parseForm = (answer: string): unknown[] =>
  HAS_FORM.test(answer) ? robustParseToArray(answer) : [];

function parseLoosely(reply: string): unknown[] {
  const answer = getAnswer(reply);
  const values = parseForm(answer);
  return values.length > 0 || !answer ? values : [answer];
}

/** What a person would take from a reply, in whatever form the model chose. */
export function gatherReply(reply: string): ParsedAiResponse {
  const whole = parseWhole(reply);
  const values = (whole.length > 0 ? whole : parseLoosely(reply)).flat();
  return {
    messages: gatherMessages(values).flatMap(
      (action) => preprocessRoleRecalledMessageFromAi(action) ?? [],
    ),
    thoughts: gatherActions(values, 'thoughts'),
    reflection: gatherActions(values, 'reflection'),
  };
}
