import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { pinContact, unpinContact } from './botApi';
import { changeRoleOptimistically } from './changeRoleOptimistically';

/**
 * The fields of a role's record that change when the user pins or unpins the chat. If `hasOwnPin`
 * is true, the server may not know the new state yet, so a merge with the server's roles keeps the
 * state on the device.
 */
const createPinFields = (pinned: boolean, hasOwnPin?: boolean) => ({
  pinned,
  pinnedAt: pinned ? Date.now() : undefined,
  hasOwnPin,
});

async function sendPinState({ serverId }: Contact, pinned: boolean): Promise<void> {
  if (!serverId) return;
  const response = pinned ? await pinContact(serverId) : await unpinContact(serverId);
  if (!response?.success) throw new Error('The server has refused the pin');
}

/**
 * Pins or unpins a chat. If the server refuses, reverts the change and shows an error toast. Never
 * rejects.
 */
export async function pinRoleOptimistically(role: Contact, pinned: boolean): Promise<void> {
  try {
    await changeRoleOptimistically(role.id, createPinFields(pinned), () =>
      sendPinState(role, pinned),
    );
  } catch (error) {
    showErrorToast(error, i18n.t(pinned ? '置顶失败，请稍后重试' : '取消置顶失败，请稍后重试'));
  }
}

/**
 * Pins or unpins a chat, and keeps the change on the device even if the server refuses. Never
 * rejects.
 */
export async function pinRoleWithoutRevert(role: Contact, pinned: boolean): Promise<void> {
  const send = async () => {
    try {
      await sendPinState(role, pinned);
      // The server now knows whether the chat is pinned, so clear `hasOwnPin`.
      // `changeRoleOptimistically` stores the returned fields.
      return { hasOwnPin: undefined };
    } catch {
      // Leave `hasOwnPin` set, so that the next merge with the server's roles does not revert the
      // change.
      return undefined;
    }
  };
  await changeRoleOptimistically(role.id, createPinFields(pinned, true), send);
}
