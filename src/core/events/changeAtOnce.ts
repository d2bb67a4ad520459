import { inTurn } from './inTurn';
import { createPerSession, getSessionSignal } from './signals';

/** A field that the user has changed, while the server is being asked. */
interface Waiting {
  /** What the server has taken or told last. */
  confirmed: unknown;
  /** The newest change, and what it has made of the field. */
  newest?: symbol;
  chosen?: unknown;
}

const getWaiting = createPerSession(() => new Map<string, Waiting>());

const isSame = (one: unknown, other: unknown): boolean =>
  JSON.stringify(one) === JSON.stringify(other);

interface Place<Fields> {
  /** What shows now. */
  read: () => Fields | undefined;
  show: (fields: Partial<Fields>) => void;
  /** Rejects when the server refuses. It may tell what the server has made of the change. */
  send: () => Promise<Partial<Fields> | void>;
}

/**
 * Changes a record here at once and on the server in turn. What the server refuses is taken back,
 * unless something newer has come from there meanwhile. Of several quick changes the last one
 * counts: only that one answers true, or rejects.
 */
export async function changeAtOnce<Fields extends object>(
  record: string,
  changes: Partial<Fields>,
  { read, show, send }: Place<Fields>,
): Promise<boolean> {
  const signal = getSessionSignal();
  const waiting = getWaiting();
  const change = Symbol(record);
  const shown: Partial<Fields> = { ...read() };
  const fields = (Object.keys(changes) as (keyof Fields)[]).map((name) => {
    const key = `${record} ${String(name)}`;
    const field: Waiting = waiting.get(key) ?? { confirmed: shown[name] };
    // News came between two quick changes.
    if (field.newest && !isSame(shown[name], field.chosen)) field.confirmed = shown[name];
    field.newest = change;
    field.chosen = changes[name];
    waiting.set(key, field);
    return { name, key, field };
  });
  show(changes);

  let refusal: { reason: unknown } | undefined;
  try {
    const saved = { ...changes, ...(await inTurn(record, send)) };
    for (const { name, field } of fields) field.confirmed = saved[name];
  } catch (reason) {
    refusal = { reason };
  }

  const own = fields.filter(({ field }) => field.newest === change);
  for (const { key } of own) waiting.delete(key);
  if (own.length === 0 || signal.aborted) return false;
  const valuesOf = (from = {} as Partial<Fields>) => own.map(({ name }) => from[name]);
  // What was read meanwhile is older than a change that was taken, and newer than one that was not.
  if (!refusal || isSame(valuesOf(read()), valuesOf(changes))) {
    show(
      Object.fromEntries(own.map(({ name, field }) => [name, field.confirmed])) as Partial<Fields>,
    );
  }
  if (refusal) throw refusal.reason;
  return true;
}
