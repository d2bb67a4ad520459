import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { showRoleChangeError, updateContactToServer } from '@/roles/contacts';
import { moderatePersona } from './moderatePersona';
import type { TextEditorSaveResult } from './TextEditor';

const MODAL_TOAST_OPTIONS = { providerKey: MODAL_TOAST_PROVIDER_KEY };
const LOADING_TOAST = { id: 'myPersona-loading', ...MODAL_TOAST_OPTIONS };

/**
 * Saves `persona`, the text that describes the user to a role. An empty text deletes the persona.
 * Never rejects: shows errors in a toast.
 */
export async function savePersona(
  contactId: string,
  persona: string,
): Promise<TextEditorSaveResult> {
  const role = getContacts().find(({ id }) => id === contactId);
  if (!role) {
    toast.error(i18n.t('当前角色已在其他设备删除，请重新创建角色'), MODAL_TOAST_OPTIONS);
    return { isSaved: false, text: persona };
  }
  toast.loading(i18n.t('创建中'), LOADING_TOAST);
  try {
    return await checkAndSavePersona(role, persona);
  } finally {
    toast.dismiss(LOADING_TOAST.id);
  }
}

async function checkAndSavePersona(
  { id, serverId }: Pick<Contact, 'id' | 'serverId'>,
  persona: string,
): Promise<TextEditorSaveResult> {
  const moderation = await moderatePersona(persona);
  const { text } = moderation;
  if (moderation.kind === 'refused') {
    toast.error(moderation.reason, MODAL_TOAST_OPTIONS);
    return { isSaved: false, text };
  }
  if (moderation.kind === 'failed') {
    showErrorToast(moderation.error, i18n.t('审核失败，请稍后重试'), MODAL_TOAST_OPTIONS);
    return { isSaved: false, text };
  }

  const updateInfo = { myPersona: text };
  const result = await updateContactToServer({ serverId, updateInfo, clearsEmptyTexts: true });
  if (!result.success) {
    showRoleChangeError(result.error, i18n.t('保存失败，请稍后重试'), MODAL_TOAST_OPTIONS);
    return { isSaved: false, text };
  }
  updateRole(id, updateInfo);
  // Omit `MODAL_TOAST_OPTIONS`, to show this toast on the previous screen: the editor closes now.
  toast.success(i18n.t('保存成功'));
  return { isSaved: true, text };
}
