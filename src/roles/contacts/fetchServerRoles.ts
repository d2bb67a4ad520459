import type { ApiRequestOptions } from '@/core/api';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getRemoteContacts, type RolesPageResponse } from './botApi';
import type { BotRecord } from './botRecord';
import { waitForRoleChangesInFlight } from './changeRoleOptimistically';
import { convertContactToClient } from './convertBotToContact';
import { omitFields } from './filterFields';

const PAGE_SIZE = 100;

/**
 * Fetches the user's roles. Omits roles that were deleted and fields that were changed on this
 * device during the request, because the response may be outdated.
 */
export async function getAllRemoteContacts(
  withDeleted = false,
  options?: ApiRequestOptions,
): Promise<Contact[]> {
  await waitForRoleChangesInFlight();
  const rolesBefore = getRolesById();
  const bots = await fetchAllPages(withDeleted, options);
  const rolesNow = getRolesById();

  return bots.map(convertListedBotToContact).flatMap((fetchedRole) => {
    const before = rolesBefore.get(fetchedRole.id);
    const now = rolesNow.get(fetchedRole.id);
    const isNewOnDevice = !before;
    if (isNewOnDevice) return fetchedRole;
    const isDeletedMeanwhile = !now;
    if (isDeletedMeanwhile) return [];
    return omitFields(fetchedRole, (_, field) => {
      const name = field as keyof Contact;
      return before[name] !== now[name];
    });
  });
}

const getRolesById = () => new Map(getContacts().map((role) => [role.id, role]));

async function fetchAllPages(
  withDeleted: boolean,
  options?: ApiRequestOptions,
): Promise<BotRecord[]> {
  const bots: BotRecord[] = [];
  let page: RolesPageResponse | undefined;
  do {
    const loadMoreKey: string = page?.loadMoreKey ?? '';
    page = await getRemoteContacts({ limit: PAGE_SIZE, loadMoreKey, withDeleted }, options);
    bots.push(...page.bots);
  } while (page.hasMore && page.loadMoreKey);
  return bots;
}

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
