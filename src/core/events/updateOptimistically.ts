import { sendInOrder } from './sendInOrder';
import { createPerSessionGetter, getSessionSignal } from './signals';

/** A field with changes to which the server has not responded yet. */
interface PendingField {
  /**
   * The last known value on the server. If the server rejects the newest change, the app shows this
   * value again.
   */
  confirmed: unknown;
  /** Identifies the newest change of the field. */
  newestChange: symbol;
  newestValue: unknown;
}

type PendingFields = Map<PropertyKey, PendingField>;

/** The fields with pending changes, by the name of their record, such as "settings". */
const getPendingFieldsByRecord = createPerSessionGetter(() => new Map<string, PendingFields>());

function getPendingFields(record: string): PendingFields {
  const records = getPendingFieldsByRecord();
  const fields = records.get(record) ?? new Map<PropertyKey, PendingField>();
  records.set(record, fields);
  return fields;
}

const getFieldNames = <Fields extends object>(fields: Fields) =>
  Object.keys(fields) as (keyof Fields)[];

const isSameJson = (one: unknown, other: unknown): boolean =>
  JSON.stringify(one) === JSON.stringify(other);

/** How to update a record on the device and on the server. */
interface RecordAccess<Fields> {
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
 * Returns the last known server value of a field that is about to change. Normally, this is the
 * shown value. If the shown value comes from an earlier change that is still pending, returns the
 * value from before that change.
 */
function getConfirmedValue(pendingField: PendingField | undefined, shownValue: unknown): unknown {
  const isUnchanged = pendingField && isSameJson(shownValue, pendingField.newestValue);
  return isUnchanged ? pendingField.confirmed : shownValue;
}

/**
 * Records a change as the newest change of its fields. Call this before the change is shown. Returns
 * a function to call after the server's response. That function gets the values that the server has
 * stored, or undefined if the server has rejected the change. It returns the server's values of the
 * fields that the user has not changed again in the meantime.
 */
function recordPendingChange<Fields extends object>(
  pendingFields: PendingFields,
  changes: Partial<Fields>,
  shownBefore: Partial<Fields>,
): (storedFields: Partial<Fields> | undefined) => Partial<Fields> {
  const change = Symbol('change');
  const names = getFieldNames(changes);
  for (const name of names) {
    pendingFields.set(name, {
      confirmed: getConfirmedValue(pendingFields.get(name), shownBefore[name]),
      newestChange: change,
      newestValue: changes[name],
    });
  }

  return (storedFields) => {
    const settledFields: Partial<Fields> = {};
    for (const name of names) {
      const field = pendingFields.get(name);
      if (!field) continue;
      // Also record the value if a newer change is pending, because that change may be rejected.
      if (storedFields) field.confirmed = storedFields[name];
      if (field.newestChange !== change) continue;
      // The cast is safe, because `confirmed` is a value of the same field. `PendingField` does not
      // know the field's type.
      settledFields[name] = field.confirmed as Fields[keyof Fields];
      pendingFields.delete(name);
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
  { read, show }: RecordAccess<Fields>,
): void {
  const shownFields: Partial<Fields> = read() ?? {};
  const isStillShown = getFieldNames(serverFields).every((name) =>
    isSameJson(shownFields[name], rejectedChanges[name]),
  );
  if (isStillShown) show(serverFields);
}

/**
 * Makes an optimistic update: shows the changes immediately, sends them after earlier changes of
 * the same record, and reverts them if the server rejects them. Does not revert values that were
 * loaded from the server in the meantime.
 *
 * Resolves to true if the server accepted the changes, and rejects if not. Resolves to false if a
 * newer change has replaced them or the session has ended. The caller then shows no message.
 */
export async function updateOptimistically<Fields extends object>(
  record: string,
  changes: Partial<Fields>,
  access: RecordAccess<Fields>,
): Promise<boolean> {
  const signal = getSessionSignal();
  const settleChange = recordPendingChange(getPendingFields(record), changes, { ...access.read() });
  access.show(changes);

  const response = await sendInOrder(record, () => access.send(changes)).then(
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
  // Show the values from the server's response. Another request may have loaded the record before
  // the server stored the change, so the screen may show the old values.
  access.show(settledFields);
  return true;
}
