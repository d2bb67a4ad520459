import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { pinContact, unpinContact } from './botApi';
import { changeRoleOptimistically } from './changeRoleOptimistically';

/*
 * In a role's record, `hasOwnPin` marks a change of `pinned` that the server does not have. The
 * change is not sent again, so the chat stays pinned or unpinned on this device only. A merge with
 * the server's roles keeps it until the server reports the same value.
 */

const createPinFields = (pinned: boolean): Pick<Contact, 'pinned' | 'pinnedAt'> => ({
  pinned,
  pinnedAt: pinned ? Date.now() : undefined,
});

/**
 * Pins or unpins the chat on the server. If the role is not on the server yet, only resolves to
 * `hasOwnPin: true`, which marks a change that exists only on this device. Rejects if the server
 * does not accept the change.
 */
async function sendPinState(
  { serverId }: Contact,
  pinned: boolean,
): Promise<Pick<Contact, 'hasOwnPin'>> {
  // Without a `serverId`, the role is not on the server yet, so change it only on this device.
  if (!serverId) return { hasOwnPin: true };
  const response = pinned ? await pinContact(serverId) : await unpinContact(serverId);
  if (!response?.success) throw new Error('The server has refused the pin');
  return { hasOwnPin: undefined };
}

/**
 * Pins or unpins a chat from its settings. If the server refuses, reverts the change and shows an
 * error toast. Never rejects.
 */
export async function setRolePinnedOrRevert(role: Contact, pinned: boolean): Promise<void> {
  const changes = { ...createPinFields(pinned), hasOwnPin: undefined };
  try {
    await changeRoleOptimistically(role.id, changes, () => sendPinState(role, pinned));
  } catch (error) {
    showErrorToast(error, i18n.t(pinned ? '置顶失败，请稍后重试' : '取消置顶失败，请稍后重试'));
  }
}

/**
 * Pins or unpins a chat when the user does so in the list of chats. Keeps the change even if the
 * server refuses it, because the chat would otherwise jump back to its old position. Never rejects.
 */
export async function setRolePinnedIgnoringErrors(role: Contact, pinned: boolean): Promise<void> {
  const changes = { ...createPinFields(pinned), hasOwnPin: true };
  await changeRoleOptimistically(role.id, changes, () =>
    sendPinState(role, pinned).catch(() => ({ hasOwnPin: true })),
  );
}
