import type { Contact } from '@/model';

/** What the next message of the chat writes anew, so that a crash may take the last of it back. */
const PASSING: ReadonlySet<string> = new Set<keyof Contact>([
  'lastMessage',
  'lastMessageRole',
  'lastMessageTime',
  'lastMessageType',
  'lastAssistantMessage',
  'status',
  'isBusy',
  'interactionCount',
]);

const isPassing = (before: Contact, after: Contact): boolean =>
  before === after ||
  Object.keys({ ...before, ...after }).every(
    (field) =>
      PASSING.has(field) || before[field as keyof Contact] === after[field as keyof Contact],
  );

/** Whether two lists have the same roles, with nothing new that must outlive a crash. */
export const changesOnlyPassing = (
  before: readonly Contact[],
  after: readonly Contact[],
): boolean =>
  before.length === after.length && after.every((role, place) => isPassing(before[place]!, role));
