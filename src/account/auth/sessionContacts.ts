import { getUserId } from '@/core/profile';
import { getContacts } from '@/core/state';
import { type Contact, OFFICIAL_ASSISTANT_ID } from '@/model';
import { defaultAssistant, mergeContactsWithRemotePriority } from '@/roles';

/** Roles that were stored for somebody else never come along. */
const getOwnContacts = (accountId: string): Contact[] =>
  accountId && getUserId() === accountId ? getContacts() : [];

const orAssistant = (contacts: Contact[]): Contact[] =>
  contacts.length > 0 ? contacts : [defaultAssistant];

/** Made here and not brought to the server yet; the next binding of the chats does that. */
const isUnknownToServer = ({ id, serverId, cid }: Contact): boolean =>
  id !== OFFICIAL_ASSISTANT_ID && !serverId && !cid;

/**
 * The account's roles: those of the server, merged over what the device knows of them, and those
 * that its list cannot have: the server has not met them, or they were not `known` here when the
 * reading began. Only while the server has none does the device's own list hold. With
 * `discardOrphans` the server's list alone counts.
 */
export function mergeSessionContacts(
  accountId: string,
  remote: Contact[],
  { discardOrphans, known }: { discardOrphans: boolean; known: ReadonlySet<string> },
): Contact[] {
  const local = getOwnContacts(accountId);
  if (remote.length === 0 && !discardOrphans) return orAssistant(local);
  const merged = mergeContactsWithRemotePriority(local, remote, { keepOrphanLocal: false });
  if (discardOrphans) return merged;
  const mergedIds = new Set(merged.map(({ id }) => id));
  const isMissed = (role: Contact) => isUnknownToServer(role) || !known.has(role.id);
  return [...merged, ...local.filter((role) => isMissed(role) && !mergedIds.has(role.id))];
}
