import type { Contact } from '@/model';

/**
 * Fields that the next message overwrites anyway. If only these fields change, the change is stored
 * with a delay, because losing it in a crash does no harm.
 */
const FIELDS_STORED_WITH_DELAY: ReadonlySet<string> = new Set<keyof Contact>([
  'lastMessage',
  'lastMessageRole',
  'lastMessageTime',
  'lastMessageType',
  'lastAssistantMessage',
  'status',
  'isBusy',
  'interactionCount',
]);

const hasOnlyTransientChanges = (before: Contact, after: Contact): boolean =>
  before === after ||
  Object.keys({ ...before, ...after }).every(
    (field) =>
      FIELDS_STORED_WITH_DELAY.has(field) ||
      before[field as keyof Contact] === after[field as keyof Contact],
  );

/**
 * Whether two lists of roles differ only in fields that the next message overwrites anyway, such as
 * `lastMessage`. Such changes can be stored with a delay, because losing them in a crash does no
 * harm.
 */
export const canDelayStoringContactChanges = (
  before: readonly Contact[],
  after: readonly Contact[],
): boolean =>
  before.length === after.length &&
  after.every((role, index) => hasOnlyTransientChanges(before[index]!, role));
