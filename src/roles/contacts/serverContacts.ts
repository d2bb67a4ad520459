import { isRejectedByServer, showErrorToast, type ApiRequestOptions } from '@/core/api';
import { sendInOrderPerRecord } from '@/core/events';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { createContact, deleteContact, getBot, updateContact } from './botApi';
import { isBotNotFoundError } from './botErrors';
import type { BotRecord } from './botRecord';
import { convertBotDetailToClient, convertContactToClient } from './convertBotToContact';
import { convertContactToServer, type ContactChanges } from './convertContactToBot';
import { getContactDefaultValues } from './defaults';
import { getServerFieldsToClear } from './clearedTexts';

/*
 * Functions that create, update, delete and fetch single roles on the server. After a failed
 * request, `createContactToServer` rejects, because its caller needs the server's reason. All other
 * functions never reject: their result says what has happened, so that callers can show a message.
 */

/** Creates a role on the server. Fields that are missing in `contact` get their default values. */
export async function createContactToServer(contact: ContactChanges): Promise<BotRecord> {
  const body = convertContactToServer({ ...getContactDefaultValues(), ...contact });
  const bot = await createContact(body);
  if (!bot?.id) throw new Error('The server made no bot');
  return bot;
}

interface ContactChangeFailure {
  success: false;
  /** Set if the role no longer exists on the server. */
  hasDeletedOnServer?: true;
  /**
   * The error of the failed request. Missing if the server has responded, but has not confirmed the
   * change.
   */
  error?: unknown;
}

export type UpdatedContactResult =
  | {
      success: true;
      /** The role as the server has stored it. Missing if no request was necessary. */
      serverContact?: BotRecord;
      /** The same record in the app's format. */
      patch?: Contact;
    }
  | ContactChangeFailure;

/** The server responds with this HTTP status if the role to change no longer exists. */
const ROLE_DELETED_STATUS = 410;

const isRoleDeletedError = (error: unknown): boolean =>
  isRejectedByServer(error, [ROLE_DELETED_STATUS]);

const createChangeFailure = (error: unknown): ContactChangeFailure =>
  isRoleDeletedError(error)
    ? { success: false, hasDeletedOnServer: true, error }
    : { success: false, error };

/**
 * Shows why a role could not be changed on the server: `failureText`, or that the user has deleted
 * the role on another device. `toastHost` is the same as for `showErrorToast`.
 */
export const showRoleChangeError = (
  error: unknown,
  failureText: string,
  toastHost?: { providerKey: string },
): void =>
  showErrorToast(
    error,
    isRoleDeletedError(error) ? i18n.t('当前角色已在其他设备删除，请重新创建角色') : failureText,
    toastHost,
  );

interface ContactUpdate {
  /** Missing if the role exists only on this device. The update then succeeds without a request. */
  serverId?: string;
  /**
   * The changed fields. If all of them exist only on this device, the update succeeds without a
   * request.
   */
  updateInfo: ContactChanges;
  /** Whether empty texts in `updateInfo` clear the texts on the server. By default, they do not. */
  clearsEmptyTexts?: boolean;
}

/** Updates a role on the server. Updates to the same role are sent one after another. */
export async function updateContactToServer({
  serverId,
  updateInfo,
  clearsEmptyTexts = false,
}: ContactUpdate): Promise<UpdatedContactResult> {
  // Leave out `clientBotId` and `templateId`, because they cannot change after the bot has been
  // created.
  const { clientBotId, templateId, ...filledFields } = convertContactToServer(updateInfo);
  const clearedFields = clearsEmptyTexts ? getServerFieldsToClear(updateInfo) : {};
  const changes = { ...filledFields, ...clearedFields };
  if (!serverId || Object.keys(changes).length === 0) return { success: true };
  try {
    const bot = await sendInOrderPerRecord(`role:${serverId}`, () =>
      updateContact(serverId, changes),
    );
    if (!bot?.id) return { success: false };
    return { success: true, serverContact: bot, patch: convertContactToClient(bot) };
  } catch (error) {
    return createChangeFailure(error);
  }
}

/** Deletes a role on the server. A role that exists only on this device needs no request. */
export async function deleteContactToServer({
  serverId,
}: {
  serverId?: string;
}): Promise<{ success: true } | ContactChangeFailure> {
  if (!serverId) return { success: true };
  try {
    const response = await deleteContact(serverId);
    return response?.success === true ? { success: true } : { success: false };
  } catch (error) {
    return createChangeFailure(error);
  }
}

export type RoleFetchResult =
  | { ok: true; contact: Contact }
  /** `notFound` is set if the role no longer exists on the server. */
  | { ok: false; notFound?: true };

/** Fetches a role from the server. `botId` is the id of the server's record of the role. */
export async function fetchBotDetail(
  botId: string,
  options?: ApiRequestOptions,
): Promise<RoleFetchResult> {
  try {
    const bot = await getBot(botId, options);
    // For a deleted bot, the server responds with an error or with an empty record.
    if (!bot?.id) return { ok: false, notFound: true };
    return { ok: true, contact: convertBotDetailToClient(bot) };
  } catch (error) {
    return isBotNotFoundError(error) ? { ok: false, notFound: true } : { ok: false };
  }
}
