import { tellOnce } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { pinContact, unpinContact } from './botApi';
import { changeRoleAtOnce } from './changeRoleAtOnce';

const toPin = (pinned: boolean, hasOwnPin?: boolean) => ({
  pinned,
  pinnedAt: pinned ? Date.now() : undefined,
  hasOwnPin,
});

async function tellServer({ serverId }: Contact, pinned: boolean): Promise<void> {
  if (!serverId) return;
  const answer = await (pinned ? pinContact : unpinContact)(serverId);
  if (!answer?.success) throw new Error('The server has not taken the pin');
}

/** Pins a chat or releases it: here at once, and back again when the server does not take it. */
export async function pinRoleUnlessRefused(role: Contact, pinned: boolean): Promise<void> {
  try {
    await changeRoleAtOnce(role.id, toPin(pinned), () => tellServer(role, pinned));
  } catch (error) {
    tellOnce(error, i18n.t(pinned ? '置顶失败，请稍后重试' : '取消置顶失败，请稍后重试'));
  }
}

/** Pins a chat or releases it, and leaves it so whatever the server answers. */
export async function pinRoleEvenIfRefused(role: Contact, pinned: boolean): Promise<void> {
  const send = () =>
    tellServer(role, pinned).then(
      () => ({ hasOwnPin: undefined }),
      () => undefined,
    );
  await changeRoleAtOnce(role.id, toPin(pinned, true), send);
}
