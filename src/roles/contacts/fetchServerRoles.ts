import type { ApiRequestOptions } from '@/core/api';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getRemoteContacts, type RolesPageResponse } from './botApi';
import type { BotRecord } from './botRecord';
import { convertContactToClient } from './convertBotToContact';
import { omitFields } from './filterFields';

const PAGE_SIZE = 100;

/**
 * Converts a role from the server's list to the app's format. An empty list of backgrounds stays
 * empty instead of becoming undefined, so that the merge also deletes the backgrounds on this
 * device.
 */
function convertListedBotToContact(bot: BotRecord): Contact {
  const role = convertContactToClient(bot);
  if (bot.backgroundImages) role.backgrounds ??= [];
  return role;
}

const mapById = (roles: Contact[]) => new Map(roles.map((role) => [role.id, role]));

/**
 * Removes roles and fields from the response that are outdated, because the device has deleted or
 * changed them during the request.
 */
function omitStaleRoleData(
  fetchedRoles: Contact[],
  rolesBefore: Contact[],
  rolesAfter: Contact[],
): Contact[] {
  const rolesBeforeById = mapById(rolesBefore);
  const rolesAfterById = mapById(rolesAfter);
  return fetchedRoles.flatMap((fetchedRole) => {
    const before = rolesBeforeById.get(fetchedRole.id);
    const after = rolesAfterById.get(fetchedRole.id);
    // This device did not have the role before the request, so there are no old values to compare.
    if (!before) return fetchedRole;
    // The role was deleted on this device during the request.
    if (!after) return [];
    return omitFields(fetchedRole, (_, name) => {
      const field = name as keyof Contact;
      return before[field] !== after[field];
    });
  });
}

/**
 * Fetches all of the user's roles, page by page. Leaves out roles that were deleted on this device
 * during the request, and fields that were changed, because the response contains their old state.
 * Merge the result with the roles on the device, which have the missing fields.
 *
 * If a change was already being sent when this request began, the response may lack the change, and
 * the merge then reverts it on this device. If the server accepts the change after the merge,
 * `updateOptimistically` shows the change again. If the server has accepted the change before the
 * merge, the old value stays until the next merge.
 */
export async function getAllRemoteContacts(
  withDeleted = false,
  options?: ApiRequestOptions,
): Promise<Contact[]> {
  const rolesBefore = getContacts();
  const fetchedRoles: Contact[] = [];
  let page: RolesPageResponse | undefined;
  do {
    const loadMoreKey: string = page?.loadMoreKey ?? '';
    page = await getRemoteContacts({ limit: PAGE_SIZE, loadMoreKey, withDeleted }, options);
    fetchedRoles.push(...page.bots.map(convertListedBotToContact));
  } while (page.hasMore && page.loadMoreKey);
  return omitStaleRoleData(fetchedRoles, rolesBefore, getContacts());
}
