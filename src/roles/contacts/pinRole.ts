import { tellOnce } from '@/core/api';
import { inTurn, startSessionWork } from '@/core/events';
import { i18n } from '@/core/i18n';
import { changeRole } from '@/core/state';
import type { Contact } from '@/model';
import { pinContact, unpinContact } from './botApi';

type Pin = Pick<Contact, 'pinned' | 'pinnedAt'>;

/** By role, what the server has taken last and the user has chosen last, while it is being asked. */
const waiting = new Map<string, { confirmed: Pin; newest: Pin }>();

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
  const confirmed = { pinned: role.pinned, pinnedAt: role.pinnedAt };
  const pin = waiting.get(id) ?? { confirmed, newest: choice };
  pin.newest = choice;
  waiting.set(id, pin);
  changeRole(id, choice);
  try {
    if (serverId) await tellServer(serverId, pinned);
    pin.confirmed = choice;
  } catch (error) {
    tellOnce(error, i18n.t(pinned ? '置顶失败，请稍后重试' : '取消置顶失败，请稍后重试'));
  }
  if (pin.newest !== choice) return;
  waiting.delete(id);
  // The roles may have been read from the server meanwhile, without this choice.
  if (!isOutlived()) changeRole(id, pin.confirmed);
}
