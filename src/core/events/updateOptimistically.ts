import { sendAfterEarlierRequestsForRecord } from './sendAfterEarlierRequestsForRecord';
import { getSessionSignal, memoizeUntilSignOut } from './signals';

/** A field with changes to which the server has not responded yet. */
interface OptimisticFieldChange {
  /**
   * The last known value on the server. If the server rejects the newest change, the app shows this
   * value again.
   */
  confirmed: unknown;
  /**
   * Identifies the newest change. The field stays pending until the server has responded to this
   * change.
   */
  newestChange: symbol;
  newestValue: unknown;
}

type OptimisticFieldChanges = Map<PropertyKey, OptimisticFieldChange>;

/**
 * The fields whose changes the server has not confirmed yet. The keys are the names of records,
 * such as "settings".
 */
const getOptimisticChangesOfAllRecords = memoizeUntilSignOut(
  () => new Map<string, OptimisticFieldChanges>(),
);

function getOptimisticFieldChanges(record: string): OptimisticFieldChanges {
  const records = getOptimisticChangesOfAllRecords();
  const fields = records.get(record) ?? new Map<PropertyKey, OptimisticFieldChange>();
  records.set(record, fields);
  return fields;
}

const getFieldNames = <Fields extends object>(fields: Fields) =>
  Object.keys(fields) as (keyof Fields)[];

const isSameJson = (one: unknown, other: unknown): boolean =>
  JSON.stringify(one) === JSON.stringify(other);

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
 * Returns the last value of a field that the server has confirmed. While the shown value is not
 * confirmed yet, this is an older value.
 */
function getConfirmedValue(
  optimisticChange: OptimisticFieldChange | undefined,
  shownValue: unknown,
): unknown {
  const isUnchanged = optimisticChange && isSameJson(shownValue, optimisticChange.newestValue);
  return isUnchanged ? optimisticChange.confirmed : shownValue;
}

/**
 * Records a change that the server has not confirmed yet. Call this before the change is shown.
 *
 * Returns a function for the server's response. Pass the stored values to the function, or
 * undefined if the server has rejected the change. The function returns the values to show, without
 * fields that the user has changed again in the meantime.
 */
function recordOptimisticChange<Fields extends object>(
  optimisticChanges: OptimisticFieldChanges,
  changes: Partial<Fields>,
  shownBefore: Partial<Fields>,
): (storedFields: Partial<Fields> | undefined) => Partial<Fields> {
  const change = Symbol('change');
  const names = getFieldNames(changes);
  for (const name of names) {
    optimisticChanges.set(name, {
      confirmed: getConfirmedValue(optimisticChanges.get(name), shownBefore[name]),
      newestChange: change,
      newestValue: changes[name],
    });
  }

  return (storedFields) => {
    const settledFields: Partial<Fields> = {};
    for (const name of names) {
      const field = optimisticChanges.get(name);
      if (!field) continue;
      // Record the confirmed value even if a newer change is pending. If the server rejects that
      // change, the confirmed value is shown again.
      if (storedFields) field.confirmed = storedFields[name];
      if (field.newestChange !== change) continue;
      // The cast is safe: the type of `confirmed` is `unknown`, but its value comes from the same
      // field.
      settledFields[name] = field.confirmed as Fields[keyof Fields];
      optimisticChanges.delete(name);
    }
    return settledFields;
  };
}

/**
 * Shows the server's values again after a rejected change. Does nothing if the record was loaded
 * during the request, because the loaded values are newer.
 */
function revertUnlessReloaded<Fields extends object>(
  serverFields: Partial<Fields>,
  rejectedChanges: Partial<Fields>,
  { read, show }: RecordReadAndWriteFunctions<Fields>,
): void {
  const shownFields: Partial<Fields> = read() ?? {};
  const isStillShown = getFieldNames(serverFields).every((name) =>
    isSameJson(shownFields[name], rejectedChanges[name]),
  );
  if (isStillShown) show(serverFields);
}

/**
 * Makes an optimistic update: shows the changes immediately, and reverts them if the server rejects
 * them. Changes of the same record are sent one after another.
 *
 * Resolves to true if the server has accepted the changes, and rejects if not. Resolves to false
 * after a newer change or a sign-out. The caller should then show no message, because the result
 * does not matter any more.
 */
export async function updateOptimistically<Fields extends object>(
  record: string,
  changes: Partial<Fields>,
  access: RecordReadAndWriteFunctions<Fields>,
): Promise<boolean> {
  const signal = getSessionSignal();
  const settleChange = recordOptimisticChange(getOptimisticFieldChanges(record), changes, {
    ...access.read(),
  });
  access.show(changes);

  const response = await sendAfterEarlierRequestsForRecord(record, () => access.send(changes)).then(
    (storedFields) => ({ isAccepted: true as const, fields: { ...changes, ...storedFields } }),
    (error: unknown) => ({ isAccepted: false as const, error }),
  );
  const settledFields = settleChange(response.isAccepted ? response.fields : undefined);
  const isReplaced = getFieldNames(settledFields).length === 0;
  if (signal.aborted || isReplaced) return false;

  if (!response.isAccepted) {
    revertUnlessReloaded(settledFields, changes, access);
    throw response.error;
  }
  // Show the new values again. During the change, another request may have loaded the old values
  // from the server and shown them.
  access.show(settledFields);
  return true;
}
