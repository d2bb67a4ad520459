import type { LocalMessage, RoleRecalledMessageAction } from '@/model';
import { HAS_CHARACTERS, parseRoleRecalledMessageAction } from '@/store/sync';
import { formatRecallablePayloadPreview } from './recallPreview';

/** What a role remembers of a message that it took back; its thoughts stay out of prompts. */
export const buildAssistantRoleRecalledSummaryForAI = (
  action: Pick<RoleRecalledMessageAction, 'originalPayload'>,
): string =>
  `(你撤回了刚刚发送的一条消息，对方在聊天中能看到撤回提示；你记得自己差点说出口的是：${formatRecallablePayloadPreview(action.originalPayload)})`;

/** What the server marks is a recall too, also when its content can no longer be told. */
export const isAssistantRoleRecalledMessage = (message: LocalMessage): boolean =>
  message.role === 'assistant' &&
  (!!message.isRecalled || parseRoleRecalledMessageAction(message) !== null);

export const hasAssistantRecalledInMessages = (messages: readonly LocalMessage[]): boolean =>
  messages.some(isAssistantRoleRecalledMessage);

/** In Pirra: what a look at a message costs that a role took back. */
const DEFAULT_ROLE_RECALL_UNLOCK_COST = 3;

export const getRoleRecalledUnlockCost = (): number => DEFAULT_ROLE_RECALL_UNLOCK_COST;

/** Letters say less than characters that are words or syllables. */
const ROLE_RECALL_MODAL_NAME_MAX_LENGTH = { characters: 3, letters: 10 };

/** The role's name, short enough for the title above what it took back. */
export const formatRoleRecallModalDisplayName = (
  name: string,
  max = ROLE_RECALL_MODAL_NAME_MAX_LENGTH[HAS_CHARACTERS.test(name) ? 'characters' : 'letters'],
): string => (name.length > max ? `${name.slice(0, max)}...` : name);
