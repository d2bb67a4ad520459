import { getSessionSignal } from '@/core/events';
import type { Contact } from '@/model';
import { createContact, type CreateContactOptions } from './createContact';
import { takeFromOtherDevice } from './takeFromOtherDevice';

interface Attempt {
  /** The new role's. After a lost answer the server has the role already, and finds it by this. */
  id: string;
  session: AbortSignal;
  running?: Promise<string | undefined>;
}

/** By what the role is made from. They outlive the page, whose next visit goes on with them. */
const attempts = new Map<string, Attempt>();

function getAttempt(source: string, newId: string): Attempt {
  const known = attempts.get(source);
  if (known && !known.session.aborted) return known;
  const attempt = { id: newId, session: getSessionSignal() };
  attempts.set(source, attempt);
  return attempt;
}

/**
 * Makes a discovered role one of the user's own, and only one, from however many pages that is
 * asked for. Answers the role's id, or nothing when it could not be added.
 */
export function addRole(
  candidate: Contact,
  options?: CreateContactOptions,
): Promise<string | undefined> {
  const source = candidate.templateId ?? candidate.id;
  const attempt = getAttempt(source, candidate.id);

  const add = async (): Promise<string | undefined> => {
    const role = { ...candidate, id: attempt.id };
    const known = await takeFromOtherDevice(role);
    if (attempt.session.aborted) return undefined;
    const id = known ?? ((await createContact(role, options)) ? role.id : undefined);
    if (id) attempts.delete(source);
    return id;
  };
  attempt.running ??= add().finally(() => {
    attempt.running = undefined;
  });
  return attempt.running;
}
