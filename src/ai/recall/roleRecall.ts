import type { LocalMessage, MessageRecalledByRole } from '@/model';
import { EAST_ASIAN_CHARACTER_PATTERN, parseRoleRecalledMessageAction } from '@/store/sync';
import { formatRecallablePayloadPreview } from './recallPreview';

/**
 * Describes a message that the role has recalled (taken back), for the role's prompt. Includes the
 * content, because the role still knows what it wrote.
 */
export const buildAssistantRoleRecalledSummaryForAI = (
  action: Pick<MessageRecalledByRole, 'originalPayload'>,
): string =>
  `(你撤回了刚刚发送的一条消息，对方在聊天中能看到撤回提示；你记得自己差点说出口的是：${formatRecallablePayloadPreview(action.originalPayload)})`;

/**
 * Whether the message was recalled by the role, according to the server or to the message's
 * content.
 */
export const isAssistantRoleRecalledMessage = (message: LocalMessage): boolean =>
  message.role === 'assistant' &&
  (!!message.isRecalled || parseRoleRecalledMessageAction(message) !== null);

export const hasAssistantRecalledInMessages = (messages: readonly LocalMessage[]): boolean =>
  messages.some(isAssistantRoleRecalledMessage);

const DEFAULT_ROLE_RECALL_UNLOCK_COST = 3;

/** Returns the price for viewing a message that a role has recalled, in Pirra (the app's currency). */
export const getRoleRecalledUnlockCost = (): number => DEFAULT_ROLE_RECALL_UNLOCK_COST;

/**
 * The max length of a name. Chinese, Japanese and Korean characters are wider than letters, so the
 * limit is lower for these characters.
 */
const ROLE_RECALL_MODAL_NAME_MAX_LENGTH = { characters: 3, letters: 10 };

/** Shortens a role's name for the title of the dialog that shows a recalled message. */
export const formatRoleRecallModalDisplayName = (
  name: string,
  max = ROLE_RECALL_MODAL_NAME_MAX_LENGTH[
    EAST_ASIAN_CHARACTER_PATTERN.test(name) ? 'characters' : 'letters'
  ],
): string => (name.length > max ? `${name.slice(0, max)}...` : name);
