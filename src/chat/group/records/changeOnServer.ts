import { inTurn, startSessionWork } from '@/core/events';
import { getGroupById } from '@/core/state';
import type { ChatGroup } from '@/model';
import { changeGroup } from './changeGroup';

interface Line {
  /** What the user has chosen last, and the server may still refuse. */
  wanted: Partial<ChatGroup>;
  /** What the server has. */
  saved: Partial<ChatGroup>;
}

const lines = new Map<string, Line>();

const readFields = (groupId: string, names: string[]): Partial<ChatGroup> => {
  const group = getGroupById(groupId);
  return Object.fromEntries(names.map((name) => [name, group?.[name as keyof ChatGroup]]));
};

/**
 * Changes a group here at once and then on the server. What fails there is taken back, and rejects.
 * Answers false when nobody waits for it any more: the user has chosen anew, or signed out.
 */
export async function changeOnServer(
  groupId: string,
  changes: Partial<ChatGroup>,
  send: () => Promise<unknown>,
): Promise<boolean> {
  const { isOutlived } = startSessionWork();
  const names = Object.keys(changes);
  const record = [groupId, ...names].join(' ');
  const line = lines.get(record) ?? { wanted: changes, saved: readFields(groupId, names) };
  line.wanted = changes;
  lines.set(record, line);
  changeGroup(groupId, { ...changes, updatedAt: Date.now() });

  let failure: unknown;
  try {
    await inTurn(record, send);
    line.saved = changes;
  } catch (error) {
    failure = error;
  }
  if (line.wanted !== changes) return false;
  lines.delete(record);
  if (isOutlived()) return false;
  // A list that was read meanwhile may have brought the old state back.
  changeGroup(groupId, line.saved);
  if (failure) throw failure;
  return true;
}
