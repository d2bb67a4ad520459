import { MESSAGE_ACTION_TYPES } from '@/model';
import { HABITS } from './habits';
import { preprocessRoleRecalledMessageFromAi } from './readRecall';
import { isReplyAction, type ParsedAiResponse, type ReplyAction } from './replyAction';
import { withoutCopy } from './withoutCopy';

/** What models call the words of a role, beside the name that they were given, and what holds them. */
const MESSAGES = new Set(
  'messages actions content text message reply response answer data arguments choices'.split(' '),
);

const toActions = (value: unknown): ReplyAction[] =>
  Array.isArray(value) ? value.filter(isReplyAction) : [];

function gatherFields(fields: object, found: ParsedAiResponse): void {
  const { messages, thoughts, reflection } = fields as Partial<Record<string, unknown>>;
  found.thoughts.push(...toActions(thoughts));
  found.reflection.push(...toActions(reflection));
  if (Array.isArray(messages) && messages.length > 0) return gather(messages, found);
  for (const [name, held] of Object.entries(fields)) {
    if (MESSAGES.has(name)) gather(held, found);
    // An action that stands under the name of its kind.
    else if (MESSAGE_ACTION_TYPES.has(name) && typeof held === 'object' && held) {
      gather({ ...held, type: name }, found);
    }
  }
}

function nameKind(type: string): string {
  // Nearly all that roles do is talk.
  if (type === 'text' || MESSAGE_ACTION_TYPES.has(type)) return type;
  return HABITS.talk.pattern.test(type) ? 'text' : type.toLowerCase();
}

function gatherAction(written: ReplyAction, found: ParsedAiResponse): void {
  const type = nameKind(written.type);
  // Words in several pieces.
  if (type === 'text' && written.content && typeof written.content === 'object') {
    return gather(written.content, found);
  }
  const action = preprocessRoleRecalledMessageFromAi(
    type === written.type ? written : { ...written, type },
  );
  if (action) found.messages.push(action);
}

function gather(value: unknown, found: ParsedAiResponse): void {
  if (typeof value === 'string') {
    found.messages.push({ type: 'text', content: value });
  } else if (Array.isArray(value)) {
    value.forEach((item) => gather(item, found));
  } else if (isReplyAction(value) && !Array.isArray(value.messages)) {
    gatherAction(value, found);
  } else if (typeof value === 'object' && value !== null) {
    gatherFields(value, found);
  }
}

const LISTS = ['messages', 'thoughts', 'reflection'] as const;

/** A payment is the same one with another note. */
const toText = ({ type, amount, ...fields }: ReplyAction): string =>
  JSON.stringify({ type, ...(amount ? { amount: String(amount) } : fields) });

/** What a person would take from the values of a reply, whatever the model called them. */
export function gatherActions(values: unknown[]): ParsedAiResponse {
  const found: ParsedAiResponse = { messages: [], thoughts: [], reflection: [] };
  if (values.length < 2) {
    gather(values, found);
    return found;
  }
  const done: string[] = [];
  // Some models write a list twice, perhaps not to the end.
  const isDone = (action: ReplyAction) => {
    const beginning = toText(action).slice(0, -1);
    return done.some((earlier) => earlier.startsWith(beginning));
  };
  for (const value of withoutCopy(values)) {
    const written = gatherActions([value]);
    // Words or an action alone may really come again.
    const isAlone = typeof value === 'string' || isReplyAction(value);
    for (const list of LISTS) {
      found[list].push(...written[list].filter((action) => isAlone || !isDone(action)));
    }
    done.push(...LISTS.flatMap((list) => written[list].map(toText)));
  }
  return found;
}
