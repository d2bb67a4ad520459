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
  newestChange?: symbol;
  /** The value that the newest change has set. */
  newestValue?: unknown;
}

/**
 * The fields with changes to which the server has not responded yet. The keys consist of the record
 * and the name of the field.
 */
const getPendingFields = createPerSessionValue(() => new Map<string, PendingField>());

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

interface ChangedField<Fields> {
  name: keyof Fields;
  key: string;
  field: PendingField;
}

/** Records that `change` is now the newest change of the given fields. */
function markAsChanged<Fields extends object>(
  record: string,
  change: symbol,
  changes: Partial<Fields>,
  shownBefore: Partial<Fields>,
): ChangedField<Fields>[] {
  const pendingFields = getPendingFields();
  return (Object.keys(changes) as (keyof Fields)[]).map((name) => {
    const key = `${record} ${String(name)}`;
    const field: PendingField = pendingFields.get(key) ?? { confirmed: shownBefore[name] };
    // If the shown value differs from the value that the previous change has set, the record was
    // loaded from the server since then.
    const isReloaded = field.newestChange && !isSameJson(shownBefore[name], field.newestValue);
    if (isReloaded) field.confirmed = shownBefore[name];
    field.newestChange = change;
    field.newestValue = changes[name];
    pendingFields.set(key, field);
    return { name, key, field };
  });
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
  const pendingFields = getPendingFields();
  const change = Symbol(record);
  const changedFields = markAsChanged(record, change, changes, { ...read() });
  show(changes);

  let outcome: { kind: 'accepted' } | { kind: 'rejected'; reason: unknown };
  try {
    const stored = await sendInOrder(record, send);
    const confirmed = { ...changes, ...stored };
    for (const { name, field } of changedFields) field.confirmed = confirmed[name];
    outcome = { kind: 'accepted' };
  } catch (reason) {
    outcome = { kind: 'rejected', reason };
  }

  // Do not touch fields that were changed again, because the newer change handles them.
  const ownFields = changedFields.filter(({ field }) => field.newestChange === change);
  for (const { key } of ownFields) pendingFields.delete(key);
  if (ownFields.length === 0 || signal.aborted) return false;

  const confirmedFields = Object.fromEntries(
    ownFields.map(({ name, field }) => [name, field.confirmed]),
  ) as Partial<Fields>;
  if (outcome.kind === 'accepted') {
    // Show the stored values again, because the record may have been loaded during the request, with
    // older values.
    show(confirmedFields);
    return true;
  }
  // Revert only if the changes are still visible. Otherwise, the record was loaded during the
  // request, with newer values.
  const shownNow: Partial<Fields> = read() ?? {};
  const isStillShown = isSameJson(
    ownFields.map(({ name }) => shownNow[name]),
    ownFields.map(({ name }) => changes[name]),
  );
  if (isStillShown) show(confirmedFields);
  throw outcome.reason;
}
