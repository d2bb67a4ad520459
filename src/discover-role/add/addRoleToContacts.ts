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

interface RoleAddition {
  /**
   * The id of the new copy. Retries use the same id, so that they create no second copy if only the
   * response was lost.
   */
  copyId: string;
  /** Resolves to the id of the added role. Undefined after a failure, until the user tries again. */
  attempt?: Promise<string | undefined>;
}

/**
 * The roles that are being added, or could not be added, by the id of the published role or
 * template.
 */
const getUnfinishedAdditions = memoizeUntilSignOut(() => new Map<string, RoleAddition>());

/**
 * Adds a copy of a role to the user's own roles. Resolves to the copy's id, or to undefined after a
 * sign-out or a failure. Shows failures as a toast, and never rejects. Ignores `options` if the
 * role is already being added.
 */
export function addRoleToContacts(
  source: RoleSource,
  options?: CreateContactOptions,
): Promise<string | undefined> {
  const additions = getUnfinishedAdditions();
  const addition: RoleAddition = additions.get(source.id) ?? { copyId: createId() };
  additions.set(source.id, addition);
  addition.attempt ??= addRoleCopy(source, addition.copyId, options).then((addedId) => {
    addition.attempt = undefined;
    if (addedId) additions.delete(source.id);
    return addedId;
  });
  return addition.attempt;
}

/**
 * Looks for a copy of the role that another device has created, and adds that copy. If there is no
 * such copy, creates a new copy with the id `copyId`. Never rejects.
 */
async function addRoleCopy(
  { id: sourceId, buildCopy }: RoleSource,
  copyId: string,
  options?: CreateContactOptions,
): Promise<string | undefined> {
  const signal = getSessionSignal();
  try {
    const importedId = await importCopyFromOtherDevice(sourceId, copyId);
    if (signal.aborted) return undefined;
    if (importedId) return importedId;
    const isCreated = await createContact(buildCopy(copyId), options);
    return isCreated ? copyId : undefined;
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
 * Finds a copy of the role that another device has created. Ignores `ownCopyId`, the copy from an
 * earlier attempt on this device, which `createContact` completes. The server no longer lists copies
 * that the user has deleted. Also resolves to undefined after a failure or a timeout, because a
 * duplicate role is better than none.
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
 * If another device has added the role since this app started, adds that device's copy of the role
 * to this device, and resolves to the copy's id. Otherwise, or after a sign-out, resolves to
 * undefined.
 */
async function importCopyFromOtherDevice(
  sourceId: string,
  ownCopyId: string,
): Promise<string | undefined> {
  const signal = getSessionSignal();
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
