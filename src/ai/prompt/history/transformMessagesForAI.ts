import {
  callHandlerForMessageKind,
  parseMessageContent,
  type LocalMessage,
  type MessageKindHandlers,
  type MessageRecalledByUser,
  type ParsedMessageContent,
  type RedPacketMessageContent,
} from '@/model';
import { parseRoleRecalledMessageAction } from '@/store/sync';
import { buildAssistantRoleRecalledSummaryForAI } from '../../recall/roleRecall';
import {
  buildRecalledMessageSummary,
  parseUserRecalledMessageAction,
} from '../../recall/userRecall';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../displayedTypes';
import type { StickerAndNudgeFrequencies } from '../frequency';
import { describeTransfer, type TransferParties } from './describeTransfer';

const describeRedPacket = ({ amount, blessing, redPacketName }: RedPacketMessageContent) =>
  `红包金额为：${amount} Pirra，祝福语为：${blessing}，红包名称为：${redPacketName}`;

const stringifyWithoutImage = (action: ParsedMessageContent) =>
  JSON.stringify({ ...action, image: undefined });
const stringifyWithoutJobId = (action: ParsedMessageContent) =>
  JSON.stringify({ ...action, jobId: undefined });

/** Describes a recalled message to the role. Returns undefined for all other messages. */
function formatRecalledMessage(
  message: LocalMessage,
  action: ParsedMessageContent,
): string | undefined {
  const isFromUser = message.role === 'user';
  const ownRecall = isFromUser ? null : parseRoleRecalledMessageAction(message);
  if (ownRecall) return buildAssistantRoleRecalledSummaryForAI(ownRecall);
  const recall = parseUserRecalledMessageAction(message);
  if (!recall && action.type !== 'recalled_message') return undefined;
  return buildRecalledMessageSummary({
    action: recall ?? (action as MessageRecalledByUser),
    actorLabel: '对方',
    includeSeenContent: isFromUser,
  });
}

type MessageFormatters = MessageKindHandlers<string | null, [parties: TransferParties]>;

const returnNullToKeepMessageContent = () => null;

/**
 * Functions that describe the user's messages in the prompt, by message type. If a function returns
 * null, the prompt contains the original content.
 */
const USER_MESSAGE_FORMATTERS: MessageFormatters = {
  user_voice: ({ status, completion }) =>
    status === 'completed'
      ? `(对方发送了一段语音，语音内容是: ${completion || '（对方输入的语音内容为空）'})`
      : null,
  user_image: ({ status, completion }) =>
    status === 'completed' && completion ? `(对方发送了一张图片，图片内容是：${completion})` : null,
  transfer: (transfer, parties) => describeTransfer(transfer, 'user', parties),
  tap: ({ suffix = '' }) => `(对方拍了拍你${suffix})`,
  sticker: stringifyWithoutImage,
  red_packet: (packet) => `(对方领取了你发送的红包，${describeRedPacket(packet)})`,
  call_record: ({ status, durationText }) =>
    `(对方发起了一次语音通话，状态：${status === 'connected' ? '已接通' : '已取消'}，通话时长：${durationText})`,
  text: returnNullToKeepMessageContent,
  voice_message: returnNullToKeepMessageContent,
  gift: returnNullToKeepMessageContent,
  pat_user: returnNullToKeepMessageContent,
  recalled_message: returnNullToKeepMessageContent,
  group_hint: returnNullToKeepMessageContent,
};

function describeRoleRedPacket(action: RedPacketMessageContent): string {
  const details = describeRedPacket(action);
  if (action.status === 'claimed') return `(对方领取了你发送的红包，${details})`;
  if (action.status === 'expired') return `(你发送的红包已过期，${details})`;
  return `(你发送了一个红包，${details}，对方尚未领取)`;
}

/**
 * Functions that describe a role's earlier messages in the prompt, by message type. If a function
 * returns null, the prompt contains the original content.
 */
const ROLE_MESSAGE_FORMATTERS: MessageFormatters = {
  sticker: stringifyWithoutImage,
  tap: ({ suffix = '' }) => `(你拍了拍对方${suffix})`,
  transfer: (transfer, parties) => describeTransfer(transfer, 'assistant', parties),
  red_packet: describeRoleRedPacket,
  text: returnNullToKeepMessageContent,
  voice_message: stringifyWithoutJobId,
  user_image: returnNullToKeepMessageContent,
  user_voice: returnNullToKeepMessageContent,
  gift: returnNullToKeepMessageContent,
  pat_user: returnNullToKeepMessageContent,
  call_record: returnNullToKeepMessageContent,
  recalled_message: returnNullToKeepMessageContent,
  group_hint: returnNullToKeepMessageContent,
};

/**
 * Whether to leave out one of the role's own messages. Models imitate earlier messages, so leave
 * out stickers and nudges if the role's settings no longer allow them.
 */
const isExcludedFromPrompt = (
  { type }: ParsedMessageContent,
  frequencies?: Partial<StickerAndNudgeFrequencies>,
): boolean =>
  !SUPPORT_DISPLAY_MESSAGE_TYPES.has(type) ||
  (type === 'sticker' && frequencies?.stickersFrequency === 'never') ||
  (type === 'tap' && frequencies?.pokeFrequency === 'never');

/**
 * Replaces the content that a model cannot read, such as images and transfers, with descriptions.
 */
export function transformMessagesForAI(
  messages: readonly LocalMessage[],
  frequencies: Partial<StickerAndNudgeFrequencies> | undefined,
  parties: TransferParties,
): LocalMessage[] {
  return messages.flatMap((message) => {
    const action = parseMessageContent(message.content);
    const recall = formatRecalledMessage(message, action);
    if (recall) return [{ ...message, content: recall }];
    if (message.role === 'system') return [message];
    if (message.role === 'assistant' && isExcludedFromPrompt(action, frequencies)) return [];
    const descriptions =
      message.role === 'user' ? USER_MESSAGE_FORMATTERS : ROLE_MESSAGE_FORMATTERS;
    return [
      {
        ...message,
        content: callHandlerForMessageKind(descriptions, action, parties) ?? message.content,
      },
    ];
  });
}
