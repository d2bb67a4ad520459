import { sendInOrder } from './sendInOrder';
import { createPerSessionValue, getSessionSignal } from './signals';

/** A field with changes to which the server has not responded yet. */
interface PendingField {
  /**
   * The last value from the server. If the server rejects the newest change, this value is shown
   * again.
   */
  confirmed: unknown;
  /** Identifies the newest change of the field. */
  newestChange: symbol;
  newestValue: unknown;
}

type PendingFields = Map<PropertyKey, PendingField>;

/** For each record, its fields with changes to which the server has not responded yet. */
const getPendingRecords = createPerSessionValue(() => new Map<string, PendingFields>());

function getPendingFields(record: string): PendingFields {
  const records = getPendingRecords();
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
   * Sends the change. Rejects if the server rejects it. Resolves to the fields that the server has
   * stored, if it returns them.
   */
  send: () => Promise<Partial<Fields> | void>;
}

/**
 * Returns the server's value of a field that is about to change. If the field still shows the
 * previous change, this is the confirmed value from before that change. Otherwise, the record was
 * loaded from the server in the meantime, so this is the shown value.
 */
function getConfirmedValue(pendingField: PendingField | undefined, shownValue: unknown): unknown {
  const isUnchanged = pendingField && isSameJson(shownValue, pendingField.newestValue);
  return isUnchanged ? pendingField.confirmed : shownValue;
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
  { read, show, send }: RecordAccess<Fields>,
): Promise<boolean> {
  const signal = getSessionSignal();
  const pendingFields = getPendingFields(record);
  const names = getFieldNames(changes);
  const change = Symbol(record);

  const shownBefore: Partial<Fields> = { ...read() };
  for (const name of names) {
    pendingFields.set(name, {
      confirmed: getConfirmedValue(pendingFields.get(name), shownBefore[name]),
      newestChange: change,
      newestValue: changes[name],
    });
  }
  show(changes);

  /**
   * Ends this change, and returns the server's values of its fields. Skips fields that were changed
   * again, because the newer change handles them.
   */
  const finishChange = (): Partial<Fields> => {
    const confirmedFields: Partial<Fields> = {};
    for (const name of names) {
      const field = pendingFields.get(name);
      if (field?.newestChange !== change) continue;
      confirmedFields[name] = field.confirmed as Fields[keyof Fields];
      pendingFields.delete(name);
    }
    return confirmedFields;
  };

  try {
    const stored = await sendInOrder(record, send);
    const confirmed = { ...changes, ...stored };
    for (const name of names) {
      const field = pendingFields.get(name);
      if (field) field.confirmed = confirmed[name];
    }
  } catch (error) {
    const confirmedFields = finishChange();
    const ownNames = getFieldNames(confirmedFields);
    if (signal.aborted || ownNames.length === 0) return false;
    // If the record was loaded during the request, keep its newer values.
    const shownNow: Partial<Fields> = read() ?? {};
    const isStillShown = ownNames.every((name) => isSameJson(shownNow[name], changes[name]));
    if (isStillShown) show(confirmedFields);
    throw error;
  }

  const confirmedFields = finishChange();
  const isReplaced = getFieldNames(confirmedFields).length === 0;
  if (signal.aborted || isReplaced) return false;
  // Show the stored values again. If the record was loaded before the server had stored them, the
  // user would otherwise see the old values.
  show(confirmedFields);
  return true;
}
