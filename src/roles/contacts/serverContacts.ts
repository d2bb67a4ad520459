import { isRejectedByServer, type ApiRequestOptions } from '@/core/api';
import { sendAfterEarlierRequestsForRecord } from '@/core/events';
import type { Contact } from '@/model';
import { createContact, deleteContact, getBot, updateContact } from './botApi';
import { isBotNotFoundError } from './botErrors';
import type { BotRecord } from './botRecord';
import { convertBotDetailToClient, convertContactToClient } from './convertBotToContact';
import { convertContactToServer, type ContactChanges } from './convertContactToBot';
import { getContactDefaultValues } from './defaults';
import { createUpdateThatClearsTexts, type OptionalRoleTextField } from './clearedTexts';

/*
 * Functions that create, update, delete and fetch single roles on the server.
 * `createContactToServer` rejects after a failure. The other functions return a result, so that
 * their callers can show a message.
 */

interface ContactChangeResult {
  success: boolean;
  /** True if the request has failed because the role was already deleted on the server. */
  hasDeletedOnServer?: boolean;
  /**
   * The error of the failed request. Missing if the server has responded, but has not confirmed the
   * change.
   */
  error?: unknown;
}

export interface UpdatedContactResult extends ContactChangeResult {
  /** The role as the server has stored it. Missing if the update has failed or was unnecessary. */
  serverContact?: BotRecord;
  /** The role in the app's format, converted from the server's record `serverContact`. */
  patch?: Contact;
}

export type RoleFetchResult =
  | { ok: true; contact: Contact }
  /**
   * `notFound` is true if the server has deleted the bot. It is missing if the request has failed
   * for another reason.
   */
  | { ok: false; notFound?: boolean };

/**
 * Describes a failed request to change or delete a role. The HTTP status 410 means that the role no
 * longer exists on the server.
 */
function createFailedChangeResult(error: unknown): ContactChangeResult {
  const failure: ContactChangeResult = { success: false, error };
  if (isRejectedByServer(error, [410])) failure.hasDeletedOnServer = true;
  return failure;
}

/** Creates a role on the server. Fields that are missing in `contact` get their default values. */
export async function createContactToServer(contact: ContactChanges): Promise<BotRecord> {
  const body = convertContactToServer({ ...getContactDefaultValues(), ...contact });
  const bot = await createContact(body);
  if (!bot?.id) throw new Error('The server made no bot');
  return bot;
}

/**
 * Updates a role on the server. Never rejects. Updates of the same role are sent one after another.
 * If no field that the server stores has changed, succeeds without a request.
 */
export async function updateContactToServer({
  serverId,
  updateInfo,
  emptied = [],
}: {
  serverId?: string;
  updateInfo: ContactChanges;
  /**
   * The names of the texts to clear on the server. An empty text in `updateInfo` does not clear a
   * text, because empty texts are not sent.
   */
  emptied?: readonly OptionalRoleTextField[];
}): Promise<UpdatedContactResult> {
  // Leave out `clientBotId` and `templateId`, because they cannot change after the bot has been
  // created.
  const { clientBotId, templateId, ...filledFields } = convertContactToServer(updateInfo);
  const changes = { ...filledFields, ...createUpdateThatClearsTexts(emptied) };
  if (!serverId || Object.keys(changes).length === 0) return { success: true };
  try {
    const bot = await sendAfterEarlierRequestsForRecord(`role:${serverId}`, () =>
      updateContact(serverId, changes),
    );
    if (!bot?.id) return { success: false };
    return { success: true, serverContact: bot, patch: convertContactToClient(bot) };
  } catch (error) {
    return createFailedChangeResult(error);
  }
}

/**
 * Deletes a role on the server. Never rejects: if the request fails, `success` is false in the
 * result.
 */
export async function deleteContactToServer({
  serverId,
}: {
  serverId?: string;
}): Promise<ContactChangeResult> {
  if (!serverId) return { success: true };
  try {
    const response = await deleteContact(serverId);
    return response?.success === true ? { success: true } : { success: false };
  } catch (error) {
    return createFailedChangeResult(error);
  }
}

/**
 * Fetches the current state of a bot. Never rejects: after an error, `ok` is false in the result.
 */
export async function fetchBotDetail(
  botId: string,
  options?: ApiRequestOptions,
): Promise<RoleFetchResult> {
  try {
    const bot = await getBot(botId, options);
    if (!bot?.id) return { ok: false, notFound: true };
    return { ok: true, contact: convertBotDetailToClient(bot) };
  } catch (error) {
    return isBotNotFoundError(error) ? { ok: false, notFound: true } : { ok: false };
  }
}
