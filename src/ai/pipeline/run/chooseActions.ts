import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import type { ReplyAction } from '../../reply/replyAction';
import { convertTextToVoice } from '../../reply/replyBehaviours';
import { handleTransferMessage } from '../../reply/transferActions';
import { processAndCountActions } from '../limits/processAndCountActions';
import { resolveStickers } from '../stickers/replyStickers';
import type { ReplyRun } from './ReplyRun';

/** What the role does of what the model wrote, ready to become messages. */
export async function chooseActions(
  run: ReplyRun,
  contact: Contact,
  written: readonly ReplyAction[],
): Promise<(ReplyAction & { messageId: string })[]> {
  const allowed = processAndCountActions(
    written.filter(({ type }) => type !== 'ban'),
    contact,
  );
  const pictured = await run.during(resolveStickers(allowed));
  const spoken = contact.voice?.frequency === 'always' ? convertTextToVoice(pictured) : pictured;
  const actions = handleTransferMessage({
    actions: spoken,
    contactId: contact.id,
    profileId: run.input.profile.id,
  });
  return actions.map((action) => ({ ...action, messageId: createId() }));
}
