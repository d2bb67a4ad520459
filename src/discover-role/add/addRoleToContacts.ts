import { apiClient, waitWithTimeout, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { convertContactToClient, fetchCidByServerId, type BotRecord } from '@/roles';
import { createContact, type CreateContactOptions } from './createContact';

/** The state of adding one role to the user's own roles. Kept until an attempt succeeds. */
interface AddRoleAttempt {
  /**
   * The id of the new role. All attempts use the same id: if the server has created the role, but
   * its response was lost, the next attempt finds that role instead of creating another one.
   */
  roleId: string;
  session: AbortSignal;
  /** The result of the attempt in progress. Undefined if no attempt is in progress. */
  result?: Promise<string | undefined>;
}

/**
 * Unfinished attempts to add a role, by the id of the published role or template. They are kept
 * when the role's page closes, so that the next visit continues the same attempt.
 */
const attempts = new Map<string, AddRoleAttempt>();

function getOrCreateAttempt(sourceId: string, newRoleId: string): AddRoleAttempt {
  const existing = attempts.get(sourceId);
  if (existing && !existing.session.aborted) return existing;
  const attempt = { roleId: newRoleId, session: getSessionSignal() };
  attempts.set(sourceId, attempt);
  return attempt;
}

/**
 * Adds a discovered role to the user's own roles. Several calls for the same role add it only once.
 *
 * Never rejects. Resolves to the id of the new role, or to `undefined` after a sign-out or a
 * failure. Failures are shown as a toast.
 */
export function addRoleToContacts(
  candidate: Contact,
  options?: CreateContactOptions,
): Promise<string | undefined> {
  // Several calls for the same role must find the same attempt. So use the id of the published role
  // as the key, because `candidate.id` is different in each call. `templateId` is always set for
  // discovered roles, although the type says that it is optional.
  const sourceId = candidate.templateId ?? candidate.id;
  const attempt = getOrCreateAttempt(sourceId, candidate.id);

  async function runAttempt(): Promise<string | undefined> {
    try {
      const role = { ...candidate, id: attempt.roleId };
      const addedId = await importOrCreateRole(role, attempt.session, options);
      // After a sign-out, the next user may have started to add the same role. Delete only this
      // attempt, not the new one.
      if (addedId && attempts.get(sourceId) === attempt) attempts.delete(sourceId);
      return addedId;
    } finally {
      attempt.result = undefined;
    }
  }

  attempt.result ??= runAttempt();
  return attempt.result;
}

/**
 * Adds a role to the user's list, and creates it on the server unless another device has already
 * done so. Resolves to the role's id, or to undefined after a failure or a sign-out.
 */
async function importOrCreateRole(
  role: Contact,
  session: AbortSignal,
  options?: CreateContactOptions,
): Promise<string | undefined> {
  const existingId = await importRoleFromOtherDevice(role, session);
  if (session.aborted) return undefined;
  if (existingId) return existingId;
  const isCreated = await createContact(role, options);
  return isCreated ? role.id : undefined;
}

/** Requests only the newest roles, because the app loaded all older roles when it started. */
const NEWEST_ROLES_REQUEST = { limit: 20, loadMoreKey: '', withDeleted: false };

/**
 * Finds the user's copy of a template or a published role on the server. Resolves to undefined if
 * there is no copy, if the request fails, or if it takes too long. After a failure, the user may
 * get a second copy, which is better than none.
 */
async function findAddedRoleOnServer({ id, templateId }: Contact): Promise<BotRecord | undefined> {
  const request = apiClient.post<{ bots?: BotRecord[] }>(
    '/v1/bot/paginate',
    NEWEST_ROLES_REQUEST,
    WITHOUT_ERROR_TOASTS,
  );
  const page = await waitWithTimeout(request.catch(() => undefined));
  // Look only for copies from other devices. If an earlier attempt on this device has created a
  // copy, `createContact` completes that attempt.
  return page?.bots?.find((bot) => bot.templateId === templateId && bot.clientBotId !== id);
}

/**
 * If another device has added the role since this app started, adds the role to the contacts on
 * this device, and resolves to the role's id. Never rejects.
 */
async function importRoleFromOtherDevice(
  wantedRole: Contact,
  signal: AbortSignal,
): Promise<string | undefined> {
  const bot = wantedRole.templateId ? await findAddedRoleOnServer(wantedRole) : undefined;
  if (!bot) return undefined;
  const cid = await fetchCidByServerId(bot.id);
  if (signal.aborted) return undefined;
  const role = convertContactToClient(bot);
  if (cid) role.cid = cid;
  setContacts((contacts) => [role, ...contacts.filter(({ id }) => id !== role.id)]);
  return role.id;
}
