import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  BOT_PERSONA_KEYS,
  cacheRoleReviewStatusAndImages,
  convertContactToClient,
  getBotDetailQueryKey,
  pickBotRuntimeFields,
  pickBotSettings,
  showRoleChangeError,
  updateContactToServer,
  type BotRecord,
} from '@/roles/contacts';
import type { RoleEditorSettings } from '../rules';

interface UpdateContactOptions {
  /** The role's settings when the form was opened. */
  baseline: RoleEditorSettings;
  /** The role's settings as the user has edited them. */
  settings: RoleEditorSettings;
  /** Called when the server has accepted the changes, before the stored role changes. */
  onAccepted: () => void;
}

/**
 * Returns the edited fields and those that each request needs. Leaves out all other fields, because
 * they may have changed elsewhere while the form was open.
 */
function getFieldsToSave(
  baseline: RoleEditorSettings,
  settings: RoleEditorSettings,
): Partial<Contact> {
  const editedFields = BOT_PERSONA_KEYS.filter(
    (field) => JSON.stringify(settings[field]) !== JSON.stringify(baseline[field]),
  );
  return {
    ...Object.fromEntries(editedFields.map((field) => [field, settings[field]])),
    creatorName: settings.creatorName,
    // Always include the mode. Without it, `convertContactToServer` would leave out the age and
    // other fields that only exist in the mode `professional`.
    creationMode: settings.creationMode,
  };
}

/**
 * Stores `bot`, the server's record of a saved role, in the query cache. Also caches its review
 * status and images for the role (`serverId`), and for the original of a copy (`templateId`).
 * Screens show these values until React Query has fetched the roles again.
 */
function updateQueryCache({ serverId, templateId }: RoleEditorSettings, bot: BotRecord): void {
  queryClient.setQueryData([queryKeys.creatorRoleDetail, serverId], bot);
  const botState = pickBotRuntimeFields(convertContactToClient(bot));
  for (const botId of [serverId, templateId]) {
    if (!botId) continue;
    cacheRoleReviewStatusAndImages(botId, botState);
    void queryClient.invalidateQueries({ queryKey: getBotDetailQueryKey(botId) });
  }
}

/**
 * Saves an edited role, first on the server and then on the device. Never rejects. Resolves to
 * false if the server does not save the changes, after showing an error toast, or if the user signs
 * out during the request.
 */
export async function updateContact({
  baseline,
  settings,
  onAccepted,
}: UpdateContactOptions): Promise<boolean> {
  const signal = getSessionSignal();
  const changes = getFieldsToSave(baseline, settings);
  // If the role exists only on this device, it has no `serverId`. This call then succeeds without a
  // request.
  const result = await updateContactToServer({
    serverId: settings.serverId,
    updateInfo: changes,
    clearsEmptyTexts: true,
  });
  if (signal.aborted) return false;
  if (!result.success) {
    showRoleChangeError(result.error, i18n.t('保存失败,请稍后重试'));
    return false;
  }

  onAccepted();
  // The server may have corrected the changes, so the settings in its response take precedence.
  updateRole(settings.id, { ...changes, ...pickBotSettings(result.patch ?? {}) });
  if (result.serverContact) updateQueryCache(settings, result.serverContact);
  return true;
}
