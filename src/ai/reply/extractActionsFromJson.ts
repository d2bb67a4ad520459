import { MESSAGE_ACTION_TYPES } from '@/model';
import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';
import { preprocessRoleRecalledMessageFromAi } from './readRecall';
import { isRoleAction, type ParsedAiResponse, type RoleAction } from './replyAction';
import { removeSecondCopyOfReply } from './removeSecondCopyOfReply';

const REPLY_LIST_FIELDS = ['messages', 'thoughts', 'reflection'] as const;

/**
 * Finds the actions in the parsed values of a reply, even if the model has used a different
 * structure or different field names.
 */
export function extractActionsFromJson(values: unknown[]): ParsedAiResponse {
  const result: ParsedAiResponse = { messages: [], thoughts: [], reflection: [] };
  if (values.length < 2) {
    addActionsFromJson(values, result);
    return result;
  }

  // Some models write the same list of actions twice, so skip repeated actions. Compare only the
  // beginnings of actions, because the second list may be cut off.
  const earlierActions: string[] = [];
  const isRepeated = (action: RoleAction) => {
    const beginning = toComparableText(action).slice(0, -1);
    return earlierActions.some((earlier) => earlier.startsWith(beginning));
  };
  for (const value of removeSecondCopyOfReply(values)) {
    const found = extractActionsFromJson([value]);
    // Keep a single text or action even if it is repeated, because the role may repeat it on
    // purpose. But skip repeated actions in lists, because some models write a whole list twice by
    // mistake.
    const isSingle = typeof value === 'string' || isRoleAction(value);
    for (const list of REPLY_LIST_FIELDS) {
      result[list].push(...found[list].filter((action) => isSingle || !isRepeated(action)));
    }
    earlierActions.push(...REPLY_LIST_FIELDS.flatMap((list) => found[list].map(toComparableText)));
  }
  return result;
}

/**
 * Converts an action to text, to compare it with other actions. Two payments of the same amount are
 * equal, even if their notes differ.
 */
const toComparableText = ({ type, amount, ...fields }: RoleAction): string =>
  amount ? JSON.stringify({ type, amount: String(amount) }) : JSON.stringify({ type, ...fields });

/**
 * Finds all actions in a parsed reply, even in nested lists and objects, and adds them to `result`.
 */
function addActionsFromJson(value: unknown, result: ParsedAiResponse): void {
  if (typeof value === 'string') {
    result.messages.push({ type: 'text', content: value });
  } else if (Array.isArray(value)) {
    value.forEach((item) => addActionsFromJson(item, result));
  } else if (isRoleAction(value) && !Array.isArray(value.messages)) {
    addCorrectedAction(value, result);
  } else if (typeof value === 'object' && value !== null) {
    addActionsFromObject(value, result);
  }
}

function addCorrectedAction(actionFromModel: RoleAction, result: ParsedAiResponse): void {
  const type = normalizeActionType(actionFromModel.type);
  // Some models split the text of a message into several parts, so collect each part.
  if (type === 'text' && actionFromModel.content && typeof actionFromModel.content === 'object') {
    addActionsFromJson(actionFromModel.content, result);
    return;
  }
  const action = preprocessRoleRecalledMessageFromAi(
    type === actionFromModel.type ? actionFromModel : { ...actionFromModel, type },
  );
  if (action) result.messages.push(action);
}

function normalizeActionType(type: string): string {
  // Most actions are text, so check that type first. Correct only unknown types, such as "reply"
  // instead of "text".
  if (type === 'text' || MESSAGE_ACTION_TYPES.has(type)) return type;
  return REPAIRABLE_REPLY_FORMAT_ERRORS.textTypeAlias.pattern.test(type)
    ? 'text'
    : type.toLowerCase();
}

/** Names of fields that may contain messages, since some models do not use "messages". */
const MESSAGE_FIELD_NAMES = new Set(
  'messages actions content text message reply response answer data arguments choices'.split(' '),
);

function addActionsFromObject(fields: object, result: ParsedAiResponse): void {
  const { messages, thoughts, reflection } = fields as Partial<Record<string, unknown>>;
  result.thoughts.push(...getValidActionsFromList(thoughts));
  result.reflection.push(...getValidActionsFromList(reflection));
  if (Array.isArray(messages) && messages.length > 0) {
    addActionsFromJson(messages, result);
    return;
  }
  for (const [name, value] of Object.entries(fields)) {
    if (MESSAGE_FIELD_NAMES.has(name)) {
      addActionsFromJson(value, result);
    } else if (MESSAGE_ACTION_TYPES.has(name) && typeof value === 'object' && value) {
      // Use the field's name as the type of the action, as in {"tap": {"suffix": "hat"}}.
      addActionsFromJson({ ...value, type: name }, result);
    }
  }
}

const getValidActionsFromList = (value: unknown): RoleAction[] =>
  Array.isArray(value) ? value.filter(isRoleAction) : [];
