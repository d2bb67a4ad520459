import { tellOnce } from '@/core/api';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { changeRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  convertContactToClient,
  findEmptiedTexts,
  pickBotRuntimeFields,
  pickBotSettings,
  resolveBotDetailId,
  updateContactToServer,
  type BotRecord,
} from '@/roles/contacts';
import type { RoleEditorSettings } from '../rules';
import { watchSession } from './watchSession';

interface RoleUpdate {
  /** The form as it was opened, so that only what the user has edited since is written. */
  baseline: RoleEditorSettings;
  settings: RoleEditorSettings;
  /** Runs before the stored role changes: from now on the form is no longer checked against it. */
  onAccepted: () => void;
}

/** What the form has changed. Everything else may have changed elsewhere while it was open. */
function findChanges(baseline: RoleEditorSettings, settings: RoleEditorSettings): Partial<Contact> {
  const isChanged = ([field, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(baseline[field as keyof Contact]);
  return {
    ...Object.fromEntries(Object.entries(settings).filter(isChanged)),
    creatorName: settings.creatorName,
    // Without the mode the server is not told what only a professional role has.
    creationMode: settings.creationMode,
  };
}

/** Other screens show how the role stands on the server, and read it again when they are seen. */
function refreshDetails(role: Contact, serverId: string, bot: BotRecord): void {
  queryClient.setQueryData([queryKeys.creatorRoleDetail, serverId], bot);
  const runtime = pickBotRuntimeFields(convertContactToClient(bot));
  const botIds = new Set([serverId, role.templateId, resolveBotDetailId(role)]);
  for (const botId of botIds) {
    if (!botId) continue;
    const queryKey = [queryKeys.botDetail, botId];
    queryClient.setQueryData(queryKey, runtime);
    void queryClient.invalidateQueries({ queryKey });
  }
}

/** Saves an edited role, on the server first. The user reads why it cannot be done. */
export async function updateContact({
  baseline,
  settings,
  onAccepted,
}: RoleUpdate): Promise<boolean> {
  const isSessionOver = watchSession();
  const changes = findChanges(baseline, settings);
  const answer = await updateContactToServer({
    serverId: settings.serverId,
    updateInfo: changes,
    emptied: findEmptiedTexts(changes),
  });
  if (isSessionOver()) return false;
  if (!answer.success) {
    const words = answer.hasDeletedOnServer
      ? '当前角色已在其他设备删除，请重新创建角色'
      : '保存失败,请稍后重试';
    tellOnce(answer.error, i18n.t(words));
    return false;
  }

  onAccepted();
  const { patch, serverContact } = answer;
  const serverId = settings.serverId || patch?.serverId;
  const saved = { ...changes, ...(patch && pickBotSettings(patch)), serverId };
  changeRole(settings.id, saved);
  if (serverId && serverContact) refreshDetails({ ...settings, ...saved }, serverId, serverContact);
  return true;
}
