import { logger } from '@/core/diagnostics';
import type { ChatGroup, GroupChatNotice, GroupMember, LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import { writeMessagesToDatabase } from '@/store/sync';
import { ensureBriefCards } from '../memories';

/**
 * Adds a message that says who has joined the group. In the background, also creates the new
 * members' brief cards, which tell the AI how a role talks in groups. Never rejects.
 */
export async function addJoinMessage(
  { cid }: Pick<ChatGroup, 'cid'>,
  members: readonly GroupMember[],
  createdAt: number,
): Promise<void> {
  ensureBriefCards(members).catch((error: unknown) =>
    logger.warning('[group] ensureBriefCards failed (non-fatal)', error),
  );
  const hint: GroupChatNotice = {
    type: 'group_hint',
    key: '你邀请{{names}}加入了群聊',
    params: { names: members.map(({ name }) => name) },
  };
  const message: LocalMessage = {
    id: createId(),
    role: 'system',
    content: JSON.stringify(hint),
    createdAt,
    syncStatus: 'local',
  };
  await writeMessagesToDatabase(cid, { added: [message] }).catch((error: unknown) =>
    logger.warning('[group] insert hint message failed', error),
  );
}
