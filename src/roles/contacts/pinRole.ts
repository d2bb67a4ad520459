import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { pinContact, unpinContact } from './botApi';
import { changeRoleOptimistically } from './changeRoleOptimistically';

/**
 * `hasOwnPin` marks a pin that differs from the server's. A merge with the server's roles keeps such
 * a pin until the server reports the same value. The app does not send the pin again.
 */
const MISSING_ON_SERVER = { hasOwnPin: true };
const STORED_ON_SERVER = { hasOwnPin: undefined };
type PinState = Pick<Contact, 'hasOwnPin'>;

/**
 * Pins or unpins a chat from its settings. If the server refuses, reverts the change and shows an
 * error toast. Never rejects.
 */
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
  await changePin(role, pinned, () => sendPin(role, pinned).catch(() => MISSING_ON_SERVER));
}

const changePin = ({ id }: Contact, pinned: boolean, send: () => Promise<PinState>) =>
  changeRoleOptimistically(
    id,
    { pinned, pinnedAt: pinned ? Date.now() : undefined, ...MISSING_ON_SERVER },
    send,
  );

/** Rejects if the server refuses the change. */
async function sendPin({ serverId }: Contact, pinned: boolean): Promise<PinState> {
  const isOnlyOnDevice = !serverId;
  if (isOnlyOnDevice) return MISSING_ON_SERVER;
  const response = pinned ? await pinContact(serverId) : await unpinContact(serverId);
  if (!response?.success) throw new Error('The server has refused the pin');
  return STORED_ON_SERVER;
}
