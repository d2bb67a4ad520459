import { sendInOrderPerRecord } from './sendInOrderPerRecord';
import { getSessionSignal, memoizeUntilSignOut } from './signals';

const getFieldNames = <Fields extends object>(fields: Fields) =>
  Object.keys(fields) as (keyof Fields)[];

/**
 * Whether a field still shows the value of an optimistic change. If not, newer data from the server
 * has replaced this value.
 */
const isChangeStillVisible = <Fields extends object>(
  change: Partial<Fields>,
  name: keyof Fields,
  shownFields: Partial<Fields>,
): boolean => JSON.stringify(shownFields[name]) === JSON.stringify(change[name]);

interface PendingField<Fields> {
  /** The last known value on the server. Shown again if the server rejects the newest change. */
  confirmedValue: Partial<Fields>[keyof Fields];
  newestChange: Partial<Fields>;
}

/** The changes to one record that the server has not confirmed yet, by field. */
class PendingChanges<Fields extends object> {
  private readonly fields = new Map<keyof Fields, PendingField<Fields>>();

  /**
   * Records a change. Call this before showing the change, because `shownFields` must contain the
   * old values.
   */
  begin(change: Partial<Fields>, shownFields: Partial<Fields>): void {
    for (const name of getFieldNames(change)) {
      const earlier = this.fields.get(name);
      const isUnconfirmed =
        earlier && isChangeStillVisible(earlier.newestChange, name, shownFields);
      const confirmedValue = isUnconfirmed ? earlier.confirmedValue : shownFields[name];
      this.fields.set(name, { confirmedValue, newestChange: change });
    }
  }

  /**
   * Records the values that the server has saved for a change. If the user has changed a field again
   * and the server rejects the newer change, the app shows the saved value again.
   */
  confirm(change: Partial<Fields>, savedFields: Partial<Fields>): void {
    for (const name of getFieldNames(change)) {
      const field = this.fields.get(name);
      if (field) field.confirmedValue = savedFields[name];
    }
  }

  /**
   * Removes a change from the pending changes when its request has ended. Returns the confirmed
   * values of the changed fields, except fields that the user has changed again in the meantime.
   */
  end(change: Partial<Fields>): Partial<Fields> {
    const confirmedFields: Partial<Fields> = {};
    for (const [name, { newestChange, confirmedValue }] of this.fields) {
      if (newestChange !== change) continue;
      confirmedFields[name] = confirmedValue;
      this.fields.delete(name);
    }
    return confirmedFields;
  }
}

const getPendingChangesByRecord = memoizeUntilSignOut(() => new Map<string, unknown>());

function getPendingChanges<Fields extends object>(record: string): PendingChanges<Fields> {
  const records = getPendingChangesByRecord();
  const changes = records.get(record) ?? new PendingChanges<Fields>();
  records.set(record, changes);
  // The cast is safe, because all callers use the same `Fields` type for the same record.
  return changes as PendingChanges<Fields>;
}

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
 * How an optimistic update has ended, unless the server has rejected it:
 * - "saved": the server has accepted the changes.
 * - "superseded": the user has changed the same fields again. Whether this update was accepted does
 *   not matter any more.
 * - "ended": the user has signed out.
 */
export type OptimisticUpdateResult = 'saved' | 'superseded' | 'ended';

/**
 * Makes an optimistic update: shows the changes immediately. If the server rejects them, reverts
 * them and rejects. Changes to the same record are sent one after another.
 */
export async function updateOptimistically<Fields extends object>(
  record: string,
  changes: Partial<Fields>,
  { read, show, send }: RecordReadAndWriteFunctions<Fields>,
): Promise<OptimisticUpdateResult> {
  const signal = getSessionSignal();
  const pendingChanges = getPendingChanges<Fields>(record);
  // Create a new object for each update, because `PendingChanges` compares changes by reference.
  const change = { ...changes };
  pendingChanges.begin(change, read() ?? {});
  show(change);

  let rejection: { error: unknown } | undefined;
  try {
    const savedFields = await sendInOrderPerRecord(record, () => send(change));
    pendingChanges.confirm(change, { ...change, ...savedFields });
  } catch (error) {
    rejection = { error };
  }
  const confirmedFields = pendingChanges.end(change);
  const names = getFieldNames(confirmedFields);
  if (signal.aborted) return 'ended';
  if (names.length === 0) return 'superseded';

  if (!rejection) {
    // Show the new values again. During the change, another request may have loaded the old values
    // from the server and shown them.
    show(confirmedFields);
    return 'saved';
  }
  // Revert the change only if it is still visible. Otherwise, the record was loaded again during
  // the request, and the loaded values are newer.
  const shownFields = read() ?? {};
  const isStillShown = names.every((name) => isChangeStillVisible(change, name, shownFields));
  if (isStillShown) show(confirmedFields);
  throw rejection.error;
}
