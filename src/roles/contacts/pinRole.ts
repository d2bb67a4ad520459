import { tellOnce } from '@/core/api';
import { inTurn, startSessionWork } from '@/core/events';
import { i18n } from '@/core/i18n';
import { changeRole } from '@/core/state';
import type { Contact } from '@/model';
import { pinContact, unpinContact } from './botApi';

/** What the user has chosen last for each role. */
const choices = new Map<string, object>();

async function tellServer(botId: string, pinned: boolean): Promise<void> {
  const answer = await inTurn(`pin:${botId}`, () =>
    pinned ? pinContact(botId) : unpinContact(botId),
  );
  if (!answer?.success) throw new Error('The server has not taken the pin');
}

/** Pins a chat or releases it: here at once, and back again when the server does not take it. */
export async function setRolePinned(role: Contact, pinned: boolean): Promise<void> {
  const { id, serverId } = role;
  const { isOutlived } = startSessionWork();
  const choice = { pinned, pinnedAt: pinned ? Date.now() : undefined };
  choices.set(id, choice);
  changeRole(id, choice);
  if (!serverId) return;
  try {
    await tellServer(serverId, pinned);
  } catch (error) {
    if (isOutlived()) return;
    tellOnce(error, i18n.t(pinned ? '置顶失败，请稍后重试' : '取消置顶失败，请稍后重试'));
    const before = { pinned: role.pinned, pinnedAt: role.pinnedAt };
    if (choices.get(id) === choice) changeRole(id, before);
  }
}
