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

/** The same for equal actions, in whatever order their fields stand. */
const toKey = (action: ReplyAction): string => JSON.stringify(Object.entries(action).sort());

interface Version {
  answer: unknown;
  length: number;
}

/**
 * Some models write their answer twice: the second time with a correction, or not to the end.
 * Answers that share an action are versions of one, of which the longest holds.
 */
function chooseVersions(answers: unknown[]): unknown[] {
  if (answers.length < 2) return answers;
  const chosen: Version[] = [];
  const byAction = new Map<string, Version>();
  for (const answer of answers) {
    // Words or an action alone may really come again.
    const isAlone = typeof answer === 'string' || isReplyAction(answer);
    const keys = isAlone ? [] : gatherActions([answer]).messages.map(toKey);
    const version = { answer, length: JSON.stringify(answer).length };
    const earlier = keys.map((key) => byAction.get(key)).find((known) => known);
    if (!earlier) chosen.push(version);
    else if (version.length > earlier.length) Object.assign(earlier, version);
    keys.forEach((key) => byAction.set(key, earlier ?? version));
  }
  return chosen.map(({ answer }) => answer);
}

/** What a person would take from the values of a reply, whatever the model called them. */
export function gatherActions(values: unknown[]): ParsedAiResponse {
  const found: ParsedAiResponse = { messages: [], thoughts: [], reflection: [] };
  gather(chooseVersions(withoutCopy(values)), found);
  return found;
}
