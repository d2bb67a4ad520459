import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  convertContactToClient,
  findClearedTexts,
  pickBotRuntimeFields,
  pickBotSettings,
  resolveBotDetailId,
  updateContactToServer,
  type BotRecord,
} from '@/roles/contacts';
import type { RoleEditorSettings } from '../rules';

interface RoleUpdateOptions {
  /** The role's settings when the form was opened. */
  baseline: RoleEditorSettings;
  /** The role as the user has edited it. */
  settings: RoleEditorSettings;
  /** Called when the server has accepted the changes, before the stored role changes. */
  onAccepted: () => void;
}

/**
 * Returns only the fields that the user has edited. Other fields may have changed elsewhere while
 * the form was open.
 */
function findChangedFields(
  baseline: RoleEditorSettings,
  settings: RoleEditorSettings,
): Partial<Contact> {
  const isChanged = ([field, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(baseline[field as keyof Contact]);
  return {
    ...Object.fromEntries(Object.entries(settings).filter(isChanged)),
    creatorName: settings.creatorName,
    // `convertContactToServer` sends some fields of professional roles only if it knows the mode.
    creationMode: settings.creationMode,
  };
}

/**
 * Stores the server's response in the query cache for other screens, and marks it as stale, so that
 * they fetch the role again.
 */
function refreshCachedDetails(role: Contact, serverId: string, bot: BotRecord): void {
  queryClient.setQueryData([queryKeys.creatorRoleDetail, serverId], bot);
  const botState = pickBotRuntimeFields(convertContactToClient(bot));
  const botIds = new Set([serverId, role.templateId, resolveBotDetailId(role)]);
  for (const botId of botIds) {
    if (!botId) continue;
    const queryKey = [queryKeys.botDetail, botId];
    queryClient.setQueryData(queryKey, botState);
    void queryClient.invalidateQueries({ queryKey });
  }
}

/**
 * Saves an edited role, first on the server and then on the device. Never rejects. If the server
 * refuses the changes, shows an error toast and resolves to false.
 */
export async function updateContact({
  baseline,
  settings,
  onAccepted,
}: RoleUpdateOptions): Promise<boolean> {
  const signal = getSessionSignal();
  const changes = findChangedFields(baseline, settings);
  const response = await updateContactToServer({
    serverId: settings.serverId,
    updateInfo: changes,
    emptied: findClearedTexts(changes),
  });
  if (signal.aborted) return false;
  if (!response.success) {
    const failureText = response.hasDeletedOnServer
      ? '当前角色已在其他设备删除，请重新创建角色'
      : '保存失败,请稍后重试';
    showErrorToast(response.error, i18n.t(failureText));
    return false;
  }

  onAccepted();
  const { patch, serverContact } = response;
  const serverId = settings.serverId || patch?.serverId;
  const serverSettings = patch ? pickBotSettings(patch) : {};
  const saved = { ...changes, ...serverSettings, serverId };
  updateRole(settings.id, saved);
  if (serverId && serverContact)
    refreshCachedDetails({ ...settings, ...saved }, serverId, serverContact);
  return true;
}
