import { applyVoiceAndNudgeSettingsToReply, parseModelReply, type RoleAction } from '@/ai';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import { BACKGROUND_MESSAGE_KEYS } from './backgroundTypes';

const canBeSentProactively = ({ type }: RoleAction): boolean =>
  BACKGROUND_MESSAGE_KEYS.some((allowedType) => allowedType === type);

/**
 * Parses the AI's response. Keeps only the types of messages that a role may send without a message
 * from the user.
 */
export async function parseProactiveMessages(
  response: string,
  role: Contact,
  profileId: string,
): Promise<RoleAction[]> {
  const reply = await parseModelReply(response, { name: role.name });
  const allowedActions = (reply?.messages ?? []).filter(canBeSentProactively);
  return applyVoiceAndNudgeSettingsToReply(allowedActions, role, profileId).map((action) => ({
    ...action,
    // The id in the message's content and in the analytics events. The stored message has another
    // id.
    messageId: createId(),
  }));
}
