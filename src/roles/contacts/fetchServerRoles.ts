import type { ApiRequestOptions } from '@/core/api';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getRemoteContacts, type RolesPageResponse } from './botApi';
import type { BotRecord } from './botRecord';
import { convertContactToClient } from './convertBotToContact';
import { omitFields } from './filterFields';

const PAGE_SIZE = 100;

/**
 * Converts a bot from the server's list. An empty list of backgrounds stays empty instead of
 * becoming undefined, so that the merge also deletes the backgrounds on this device.
 */
function convertBotToContact(bot: BotRecord): Contact {
  const contact = convertContactToClient(bot);
  if (bot.backgroundImages) contact.backgrounds ??= [];
  return contact;
}

const mapContactsById = (contacts: Contact[]) =>
  new Map(contacts.map((contact) => [contact.id, contact]));

/**
 * Removes from the response what is outdated, because the device has changed it during the request:
 * roles that were deleted on the device, and fields whose values have changed there.
 */
function omitRolesAndFieldsChangedOnDevice(
  fetchedRoles: Contact[],
  onDevice: { before: Contact[]; after: Contact[] },
): Contact[] {
  const contactsBefore = mapContactsById(onDevice.before);
  const contactsAfter = mapContactsById(onDevice.after);
  const wasDeleted = ({ id }: Contact) => contactsBefore.has(id) && !contactsAfter.has(id);
  const existingRoles = fetchedRoles.filter((role) => !wasDeleted(role));
  return existingRoles.map((role) => {
    const before = contactsBefore.get(role.id);
    const after = contactsAfter.get(role.id);
    if (!before || !after || before === after) return role;
    return omitFields(role, (_, name) => {
      const field = name as keyof Contact;
      return before[field] !== after[field];
    });
  });
}

/**
 * Fetches all of the user's roles, page by page. If the user deletes a role or changes a field on
 * this device during the request, leaves out this role or field, because the response contains the
 * old state.
 */
export async function getAllRemoteContacts(
  withDeleted = false,
  options?: ApiRequestOptions,
): Promise<Contact[]> {
  const before = getContacts();
  const contacts: Contact[] = [];
  let page: RolesPageResponse | undefined;
  do {
    const loadMoreKey: string = page?.loadMoreKey ?? '';
    page = await getRemoteContacts({ limit: PAGE_SIZE, loadMoreKey, withDeleted }, options);
    contacts.push(...page.bots.map(convertBotToContact));
  } while (page.hasMore && page.loadMoreKey);
  return omitRolesAndFieldsChangedOnDevice(contacts, { before, after: getContacts() });
}
