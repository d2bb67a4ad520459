import { apiClient, showErrorToast, waitWithTimeout, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { reportError } from '@/core/diagnostics';
import { getSessionSignal, memoizeUntilSignOut } from '@/core/events';
import { i18n } from '@/core/i18n';
import { setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import { convertContactToClient, fetchCidByServerId, type BotRecord } from '@/roles';
import { createContact, type CreateContactOptions } from './createContact';

/** A published role or a template, of which the user can get a copy. */
export interface RoleSource {
  /** The id of the published role or template. Its copies contain this id as `templateId`. */
  id: string;
  buildCopy: (copyId: string) => Contact;
}

/**
 * When the user adds a published role or a template, the app creates a copy. This map contains the
 * ids of copies that are not added yet, by the id of the original. All attempts to add a role use
 * the same id: if the server has created the copy, but its response was lost, the next attempt
 * finds that copy instead of creating another one.
 */
const getUnfinishedCopyIds = memoizeUntilSignOut(() => new Map<string, string>());

/** The running calls of `addRoleToContacts`, by the id of the published role or template. */
const getRoleAdditionsInProgress = memoizeUntilSignOut(
  () => new Map<string, Promise<string | undefined>>(),
);

/**
 * Adds a discovered role to the user's own roles. Resolves to the id of the new role, or to
 * undefined after a sign-out or a failure. Failures are shown as a toast. Never rejects.
 *
 * If the role is already being added, for example because the user has left the role's page and
 * returned, resolves to the result of the first call and ignores `options`.
 */
export function addRoleToContacts(
  source: RoleSource,
  options?: CreateContactOptions,
): Promise<string | undefined> {
  const attempts = getRoleAdditionsInProgress();
  const attemptInProgress = attempts.get(source.id);
  if (attemptInProgress) return attemptInProgress;
  const attempt = addRoleCopy(source, options).finally(() => attempts.delete(source.id));
  attempts.set(source.id, attempt);
  return attempt;
}

/**
 * Looks for a copy of the role that another device has created, and adds that copy. If there is no
 * such copy, creates a new copy. Never rejects.
 */
async function addRoleCopy(
  { id: sourceId, buildCopy }: RoleSource,
  options?: CreateContactOptions,
): Promise<string | undefined> {
  const signal = getSessionSignal();
  const unfinishedCopyIds = getUnfinishedCopyIds();
  const newId = unfinishedCopyIds.get(sourceId) ?? createId();
  unfinishedCopyIds.set(sourceId, newId);
  try {
    const importedId = await importCopyFromOtherDevice(sourceId, newId, signal);
    if (signal.aborted) return undefined;
    if (importedId === undefined) {
      const isCreated = await createContact(buildCopy(newId), options);
      if (!isCreated) return undefined;
    }
    unfinishedCopyIds.delete(sourceId);
    return importedId ?? newId;
  } catch (error) {
    // The functions above handle failed requests themselves. So this is an unexpected error, for
    // example because a response has an invalid format.
    reportError(error, { module: 'roles', operation: 'addRoleToContacts' });
    if (!signal.aborted) showErrorToast(error, i18n.t('添加角色失败，请稍后重试'));
    return undefined;
  }
}

/** Requests only the newest roles, because the app loaded all older roles when it started. */
const NEWEST_ROLES_REQUEST = { limit: 20, loadMoreKey: '', withDeleted: false };

/**
 * Finds a copy of the role that another device has created. Ignores the copy with the id
 * `ownCopyId`, which comes from an earlier attempt on this device. `createContact` completes that
 * attempt, because it is called with the same id.
 *
 * Also resolves to undefined if the request fails or takes too long. The user may then get a
 * duplicate role, which is better than none.
 */
async function findCopyFromOtherDevice(
  sourceId: string,
  ownCopyId: string,
): Promise<BotRecord | undefined> {
  const request = apiClient.post<{ bots?: BotRecord[] }>(
    '/v1/bot/paginate',
    NEWEST_ROLES_REQUEST,
    WITHOUT_ERROR_TOASTS,
  );
  const page = await waitWithTimeout(request.catch(() => undefined));
  return page?.bots?.find((bot) => bot.templateId === sourceId && bot.clientBotId !== ownCopyId);
}

/**
 * If another device has added the role since this app started, adds the same copy to the roles on
 * this device, and resolves to the copy's id.
 */
async function importCopyFromOtherDevice(
  sourceId: string,
  ownCopyId: string,
  signal: AbortSignal,
): Promise<string | undefined> {
  const bot = await findCopyFromOtherDevice(sourceId, ownCopyId);
  if (!bot) return undefined;
  const cid = await fetchCidByServerId(bot.id);
  if (signal.aborted) return undefined;
  const role = convertContactToClient(bot);
  if (cid) role.cid = cid;
  // If the copy has arrived on this device in the meantime, keep it: the user may have edited it.
  setContacts((contacts) =>
    contacts.some(({ id }) => id === role.id) ? contacts : [role, ...contacts],
  );
  return role.id;
}
