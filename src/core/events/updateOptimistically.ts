import { sendInOrderPerRecord } from './sendInOrderPerRecord';
import { getSessionSignal, memoizeUntilSignOut } from './signals';
import { getFieldNames, isChangeShown, UnconfirmedChanges } from './UnconfirmedChanges';

const getUnconfirmedChangesByRecord = memoizeUntilSignOut(() => new Map<string, unknown>());

function getUnconfirmedChanges<Fields extends object>(record: string): UnconfirmedChanges<Fields> {
  const records = getUnconfirmedChangesByRecord();
  const changes = records.get(record) ?? new UnconfirmedChanges<Fields>();
  records.set(record, changes);
  // The cast is safe, because all callers use the same `Fields` type for the same record.
  return changes as UnconfirmedChanges<Fields>;
}

const isEmpty = (fields: object): boolean => Object.keys(fields).length === 0;

/** How to update a record on the device and on the server. */
interface RecordReadAndWriteFunctions<Fields> {
  /** Returns the record with the values that the user currently sees. */
  read: () => Fields | undefined;
  /** Shows the given fields to the user, usually by changing an atom or the query cache. */
  show: (fields: Partial<Fields>) => void;
  /**
   * Sends the changes. Rejects if the server rejects them. Resolves to the fields that the server
   * has stored, if it returns them.
   */
  send: (changes: Partial<Fields>) => Promise<Partial<Fields> | void>;
}

/**
 * "superseded" means that the user has changed the same fields again, whether or not the server has
 * accepted this update. "ended" means that the session has ended.
 */
export type OptimisticUpdateResult = 'saved' | 'superseded' | 'ended';

/**
 * Shows the changes immediately, then sends them to the server. If the request fails, reverts the
 * changes and throws the error, unless the user has changed the same fields again or signed out.
 */
export async function updateOptimistically<Fields extends object>(
  record: string,
  changes: Partial<Fields>,
  { read, show, send }: RecordReadAndWriteFunctions<Fields>,
): Promise<OptimisticUpdateResult> {
  const signal = getSessionSignal();
  const unconfirmedChanges = getUnconfirmedChanges<Fields>(record);
  const change = { ...changes };
  unconfirmedChanges.begin(change, read() ?? {});
  show(change);

  let serverFields: Partial<Fields> | void;
  try {
    serverFields = await sendInOrderPerRecord(record, () => send(change));
  } catch (error) {
    const previousFields = unconfirmedChanges.reject(change);
    if (signal.aborted) return 'ended';
    if (isEmpty(previousFields)) return 'superseded';
    // Revert only fields that still show the rejected change. The others have newer values, for
    // example because the record was loaded again during the request.
    const shownFields = read() ?? {};
    for (const name of getFieldNames(previousFields)) {
      if (!isChangeShown(change, name, shownFields)) delete previousFields[name];
    }
    if (!isEmpty(previousFields)) show(previousFields);
    throw error;
  }

  const savedFields = unconfirmedChanges.accept(change, { ...change, ...serverFields });
  if (signal.aborted) return 'ended';
  if (isEmpty(savedFields)) return 'superseded';
  // Show the new values again. During the change, another request may have loaded the old values
  // from the server and shown them.
  show(savedFields);
  return 'saved';
}
