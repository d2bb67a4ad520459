import { sendInOrder } from './sendInOrder';
import { createPerSessionValue, getSessionSignal } from './signals';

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
 * Returns the last known server value of a field that is about to change. Normally, this is the
 * shown value. If the shown value comes from an earlier change that is still pending, returns the
 * value from before that change.
 */
function getConfirmedValue(pendingField: PendingField | undefined, shownValue: unknown): unknown {
  const isUnchanged = pendingField && isSameJson(shownValue, pendingField.newestValue);
  return isUnchanged ? pendingField.confirmed : shownValue;
}

/** Records a change as the newest change of its fields. Call this before the change is shown. */
function startChange<Fields extends object>(
  pendingFields: PendingFields,
  change: symbol,
  { changes, shownBefore }: { changes: Partial<Fields>; shownBefore: Partial<Fields> },
): void {
  for (const name of getFieldNames(changes)) {
    pendingFields.set(name, {
      confirmed: getConfirmedValue(pendingFields.get(name), shownBefore[name]),
      newestChange: change,
      newestValue: changes[name],
    });
  }
}

/**
 * Records the values that the server has accepted, even for fields that the user has changed again.
 */
function recordConfirmedValues<Fields extends object>(
  pendingFields: PendingFields,
  names: (keyof Fields)[],
  acceptedFields: Partial<Fields>,
): void {
  for (const name of names) {
    const field = pendingFields.get(name);
    if (field) field.confirmed = acceptedFields[name];
  }
}

type FinishedChange<Fields> =
  /** All fields were changed again, so this change no longer affects what the user sees. */
  | { kind: 'replaced' }
  /**
   * At least one field was not changed again. `confirmedFields` contains the server's values of
   * these fields.
   */
  | { kind: 'newest'; confirmedFields: Partial<Fields> };

/**
 * Ends a change after the server's response: its fields are no longer pending, except for those
 * that were changed again.
 */
function finishChange<Fields extends object>(
  pendingFields: PendingFields,
  change: symbol,
  names: (keyof Fields)[],
): FinishedChange<Fields> {
  const confirmedFields: Partial<Fields> = {};
  for (const name of names) {
    const field = pendingFields.get(name);
    if (field?.newestChange !== change) continue;
    // The cast is safe, because `confirmed` is a value of the same field. `PendingField` does not
    // know the field's type.
    confirmedFields[name] = field.confirmed as Fields[keyof Fields];
    pendingFields.delete(name);
  }
  const isReplaced = getFieldNames(confirmedFields).length === 0;
  return isReplaced ? { kind: 'replaced' } : { kind: 'newest', confirmedFields };
}

/**
 * Shows the server's values again after a rejected change. Does nothing if the record was loaded
 * during the request, because the loaded values are newer.
 */
function revertUnlessReloaded<Fields extends object>(
  confirmedFields: Partial<Fields>,
  rejectedChanges: Partial<Fields>,
  { read, show }: RecordAccess<Fields>,
): void {
  const shownFields: Partial<Fields> = read() ?? {};
  const isStillShown = getFieldNames(confirmedFields).every((name) =>
    isSameJson(shownFields[name], rejectedChanges[name]),
  );
  if (isStillShown) show(confirmedFields);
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
  const pendingFields = getPendingFields(record);
  const names = getFieldNames(changes);
  const change = Symbol(record);

  startChange(pendingFields, change, { changes, shownBefore: { ...access.read() } });
  access.show(changes);

  try {
    const storedFields = await sendInOrder(record, access.send);
    recordConfirmedValues(pendingFields, names, { ...changes, ...storedFields });
  } catch (error) {
    const finished = finishChange<Fields>(pendingFields, change, names);
    if (signal.aborted || finished.kind === 'replaced') return false;
    revertUnlessReloaded(finished.confirmedFields, changes, access);
    throw error;
  }

  const finished = finishChange<Fields>(pendingFields, change, names);
  if (signal.aborted || finished.kind === 'replaced') return false;
  // Show the values from the server's response. Another request may have loaded the record before
  // the server stored the change, so the screen may show the old values.
  access.show(finished.confirmedFields);
  return true;
}
