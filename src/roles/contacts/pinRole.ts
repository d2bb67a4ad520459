import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { pinContact, unpinContact } from './botApi';
import { changeRoleOptimistically } from './changeRoleOptimistically';

/*
 * In a role's record, `hasOwnPin` marks a change of `pinned` that the server has not accepted. A
 * merge with the server's roles keeps such a change.
 */

const createPinFields = (pinned: boolean): Pick<Contact, 'pinned' | 'pinnedAt'> => ({
  pinned,
  pinnedAt: pinned ? Date.now() : undefined,
});

async function sendPinState({ serverId }: Contact, pinned: boolean): Promise<void> {
  if (!serverId) return;
  const response = pinned ? await pinContact(serverId) : await unpinContact(serverId);
  if (!response?.success) throw new Error('The server has refused the pin');
}

/**
 * Pins or unpins a chat from its settings. If the server refuses, reverts the change and shows an
 * error toast. Never rejects.
 */
export async function setPinnedOrRevertOnServerError(
  role: Contact,
  pinned: boolean,
): Promise<void> {
  // `hasOwnPin` marks an earlier change that the server has not accepted. The new change replaces
  // the earlier change, so remove the mark.
  const changes = { ...createPinFields(pinned), hasOwnPin: undefined };
  try {
    await changeRoleOptimistically(role.id, changes, () => sendPinState(role, pinned));
  } catch (error) {
    showErrorToast(error, i18n.t(pinned ? '置顶失败，请稍后重试' : '取消置顶失败，请稍后重试'));
  }
}

/**
 * Called when the user pins or unpins a chat in the list of chats. Keeps the change even if the
 * server refuses it, because the chat would otherwise jump back to its old position.
 */
export async function setPinnedAndIgnoreServerErrors(
  role: Contact,
  pinned: boolean,
): Promise<void> {
  const changes = { ...createPinFields(pinned), hasOwnPin: true };
  await changeRoleOptimistically(role.id, changes, async () => {
    try {
      await sendPinState(role, pinned);
      // The server has accepted the change, so remove the mark `hasOwnPin`.
      return { hasOwnPin: undefined };
    } catch {
      // The server has not accepted the change. Keep the mark `hasOwnPin`, so that the next data
      // from the server does not revert the change.
      return undefined;
    }
  });
}
