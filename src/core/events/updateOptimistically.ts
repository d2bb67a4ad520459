import { sendInOrder } from './sendInOrder';
import { createPerSession, getSessionSignal } from './signals';

/** The state of a field whose changes are not all answered by the server yet. */
interface PendingField {
  /** The last value from the server, which shows again if the server rejects the newest change. */
  confirmed: unknown;
  /** Identifies the newest change of the field. */
  newestChange?: symbol;
  /** The value that the newest change has set. */
  newestValue?: unknown;
}

/** Keyed by the record and the name of the field. */
const getPendingFields = createPerSession(() => new Map<string, PendingField>());

const isEqual = (one: unknown, other: unknown): boolean =>
  JSON.stringify(one) === JSON.stringify(other);

/** How to update a record on the device and on the server. */
interface RecordAccess<Fields> {
  /** Returns the record as it is currently shown. */
  read: () => Fields | undefined;
  /** Shows the given fields, usually by changing an atom or the query cache. */
  show: (fields: Partial<Fields>) => void;
  /**
   * Sends the change. Rejects if the server rejects it. Resolves to the fields that the server has
   * stored, if it returns them.
   */
  send: () => Promise<Partial<Fields> | void>;
}

/**
 * Makes an optimistic update: shows the changes immediately, sends them after earlier changes of
 * the same record, and reverts them if the server rejects them. Values that were loaded from the
 * server in the meantime are not reverted.
 *
 * Resolves to true if the server accepted the changes, and rejects if not. Resolves to false if a
 * newer change has replaced them or the session has ended, so that the caller shows nothing.
 */
export async function updateOptimistically<Fields extends object>(
  record: string,
  changes: Partial<Fields>,
  { read, show, send }: RecordAccess<Fields>,
): Promise<boolean> {
  const signal = getSessionSignal();
  const pendingFields = getPendingFields();
  const change = Symbol(record);
  const shownBefore: Partial<Fields> = { ...read() };
  const changedFields = (Object.keys(changes) as (keyof Fields)[]).map((name) => {
    const key = `${record} ${String(name)}`;
    const field: PendingField = pendingFields.get(key) ?? { confirmed: shownBefore[name] };
    // The record was loaded from the server since the previous change.
    const isReloaded = field.newestChange && !isEqual(shownBefore[name], field.newestValue);
    if (isReloaded) field.confirmed = shownBefore[name];
    field.newestChange = change;
    field.newestValue = changes[name];
    pendingFields.set(key, field);
    return { name, key, field };
  });
  show(changes);

  let rejection: { reason: unknown } | undefined;
  try {
    const stored = await sendInOrder(record, send);
    const confirmed = { ...changes, ...stored };
    for (const { name, field } of changedFields) field.confirmed = confirmed[name];
  } catch (reason) {
    rejection = { reason };
  }

  // Fields that were changed again are left to the newer change.
  const ownFields = changedFields.filter(({ field }) => field.newestChange === change);
  for (const { key } of ownFields) pendingFields.delete(key);
  if (ownFields.length === 0 || signal.aborted) return false;

  const confirmedFields = Object.fromEntries(
    ownFields.map(({ name, field }) => [name, field.confirmed]),
  ) as Partial<Fields>;
  if (!rejection) {
    // Values that were loaded during the request may be older than the change.
    show(confirmedFields);
    return true;
  }
  // Values that were loaded during the request are newer than the confirmed ones, so keep them.
  const shownNow: Partial<Fields> = read() ?? {};
  const isStillShown = isEqual(
    ownFields.map(({ name }) => shownNow[name]),
    ownFields.map(({ name }) => changes[name]),
  );
  if (isStillShown) show(confirmedFields);
  throw rejection.reason;
}
