import { apiClient, waitWithTimeout, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { convertContactToClient, fetchCidByServerId, type BotRecord } from '@/roles';
import { createContact, type CreateContactOptions } from './createContact';

/**
 * The state of adding one role to the user's own roles. All attempts share this state until an
 * attempt succeeds.
 */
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
 * Contains unfinished attempts, by the id of the published role or template. Kept when the role's
 * page closes, so that the next visit continues the same attempt.
 */
const attempts = new Map<string, AddRoleAttempt>();

function getAttempt(sourceId: string, newRoleId: string): AddRoleAttempt {
  const existing = attempts.get(sourceId);
  if (existing && !existing.session.aborted) return existing;
  const attempt = { roleId: newRoleId, session: getSessionSignal() };
  attempts.set(sourceId, attempt);
  return attempt;
}

/**
 * Adds a discovered role to the user's own roles. Adds it only once, even if several pages request
 * that at the same time, or if another device has already added it.
 *
 * Never rejects. Resolves to the id of the user's role. Resolves to `undefined` if the role could not
 * be added, and then shows an error toast, or if the user has signed out.
 */
export function addRole(
  candidate: Contact,
  options?: CreateContactOptions,
): Promise<string | undefined> {
  const sourceId = candidate.templateId ?? candidate.id;
  const attempt = getAttempt(sourceId, candidate.id);

  async function add(): Promise<string | undefined> {
    const role = { ...candidate, id: attempt.roleId };
    const existingId = await importRoleFromOtherDevice(role);
    if (attempt.session.aborted) return undefined;
    if (!existingId) {
      const isCreated = await createContact(role, options);
      if (!isCreated) return undefined;
    }
    attempts.delete(sourceId);
    return existingId ?? role.id;
  }

  attempt.result ??= add().finally(() => {
    attempt.result = undefined;
  });
  return attempt.result;
}

/** Request only the newest roles. Older roles were already in the list when the app started. */
const NEWEST_ROLES_REQUEST = { limit: 20, loadMoreKey: '', withDeleted: false };

async function findAddedRoleOnServer({ id, templateId }: Contact): Promise<BotRecord | undefined> {
  const request = apiClient.post<{ bots?: BotRecord[] }>(
    '/v1/bot/paginate',
    NEWEST_ROLES_REQUEST,
    WITHOUT_ERROR_TOASTS,
  );
  const page = await waitWithTimeout(request.catch(() => undefined));
  // Ignore the bot with the new role's own id: an earlier attempt created this bot, but its
  // response was lost. `createContact` completes that attempt.
  return page?.bots?.find((bot) => bot.templateId === templateId && bot.clientBotId !== id);
}

/**
 * Finds the wanted role if another device has added it since this app started, because the list of
 * roles is loaded only at the start. Adds the role to the list on this device, and resolves to its
 * id.
 */
async function importRoleFromOtherDevice(wantedRole: Contact): Promise<string | undefined> {
  const signal = getSessionSignal();
  const bot = wantedRole.templateId ? await findAddedRoleOnServer(wantedRole) : undefined;
  if (!bot) return undefined;
  const cid = await fetchCidByServerId(bot.id);
  if (signal.aborted) return undefined;
  const role = convertContactToClient(bot);
  if (cid) role.cid = cid;
  setContacts((contacts) => [role, ...contacts.filter(({ id }) => id !== role.id)]);
  return role.id;
}
