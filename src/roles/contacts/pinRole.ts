import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { pinContact, unpinContact } from './botApi';
import { changeRoleOptimistically } from './changeRoleOptimistically';

/** Pins or unpins a chat. If the request fails, reverts the change and shows an error toast. */
export async function setRolePinnedOrRevert(role: Contact, pinned: boolean): Promise<void> {
  try {
    await changePin(role, pinned, () => sendPin(role, pinned));
  } catch (error) {
    showErrorToast(error, i18n.t(pinned ? '置顶失败，请稍后重试' : '取消置顶失败，请稍后重试'));
  }
}

/**
 * Pins or unpins a chat when the user does so in the list of chats. Keeps the change even if the
 * server refuses it, because the chat would otherwise jump back to its old position. Never rejects.
 */
export async function setRolePinnedIgnoringErrors(role: Contact, pinned: boolean): Promise<void> {
  await changePin(role, pinned, () => sendPin(role, pinned).catch(() => false));
}

/**
 * Changes the pin on this device and then on the server, after earlier changes of the same role. If
 * `send` rejects, reverts the change. If `send` resolves to false, keeps the change on this device
 * only.
 */
const changePin = ({ id }: Contact, pinned: boolean, send: () => Promise<boolean>) =>
  changeRoleOptimistically(
    id,
    // `hasOwnPin` marks a change that the server does not have, so that merges with the server's
    // roles do not revert the change. The app does not send the change again.
    { pinned, pinnedAt: pinned ? Date.now() : undefined, hasOwnPin: true },
    async () => {
      const isStoredOnServer = await send();
      return { hasOwnPin: isStoredOnServer ? undefined : true };
    },
  );

/**
 * Resolves to false if the role itself is not on the server yet. Rejects if the server refuses the
 * change.
 */
async function sendPin({ serverId }: Contact, pinned: boolean): Promise<boolean> {
  if (!serverId) return false;
  const response = pinned ? await pinContact(serverId) : await unpinContact(serverId);
  if (!response?.success) throw new Error('The server has refused the pin');
  return true;
}
