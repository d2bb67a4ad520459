import { readContent, type LocalMessage, type RedPacketAction, type StoredAction } from '@/model';
import { parseRoleRecalledMessageAction } from '@/store';
import { buildAssistantRoleRecalledSummaryForAI } from '../../behaviours/roleRecall';
import { buildRecalledMessageSummary } from '../../behaviours/userRecall';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../displayedTypes';
import type { FrequencySettings } from '../frequency';
import { narrateTransfer, type TransferParties } from './transferNarration';

const describeRedPacket = ({ amount, blessing, redPacketName }: RedPacketAction) =>
  `红包金额为：${amount} Pirra，祝福语为：${blessing}，红包名称为：${redPacketName}`;

const withoutImage = (action: StoredAction) => JSON.stringify({ ...action, image: undefined });

function describeRecall(message: LocalMessage, action: StoredAction): string {
  const roleRecall = message.role === 'assistant' && parseRoleRecalledMessageAction(message);
  if (roleRecall) return buildAssistantRoleRecalledSummaryForAI(roleRecall);
  return buildRecalledMessageSummary({
    action: action as Parameters<typeof buildRecalledMessageSummary>[0]['action'],
    actorLabel: '对方',
    includeSeenContent: message.role === 'user',
  });
}

/** What the user did, told to the role; null leaves the message as it is. */
function describeUserAction(action: StoredAction, parties: TransferParties): string | null {
  switch (action.type) {
    case 'user_voice':
      return action.status === 'completed'
        ? `(对方发送了一段语音，语音内容是: ${action.completion || '（对方输入的语音内容为空）'})`
        : null;
    case 'user_image':
      return action.status === 'completed' && action.completion
        ? `(对方发送了一张图片，图片内容是：${action.completion})`
        : null;
    case 'transfer':
      return narrateTransfer(action, 'user', parties);
    case 'tap':
      return `(对方拍了拍你${action.suffix ?? ''})`;
    case 'sticker':
      return withoutImage(action);
    case 'red_packet':
      return `(对方领取了你发送的红包，${describeRedPacket(action)})`;
    case 'call_record': {
      const status = action.status === 'connected' ? '已接通' : '已取消';
      return `(对方发起了一次语音通话，状态：${status}，通话时长：${action.durationText})`;
    }
    default:
      return null;
  }
}

function describeRoleRedPacket(action: RedPacketAction): string {
  const details = describeRedPacket(action);
  if (action.status === 'claimed') return `(对方领取了你发送的红包，${details})`;
  if (action.status === 'expired') return `(你发送的红包已过期，${details})`;
  return `(你发送了一个红包，${details}，对方尚未领取)`;
}

/** What the role did; null leaves the message as it is. */
function describeRoleAction(action: StoredAction, parties: TransferParties): string | null {
  switch (action.type) {
    case 'sticker':
      return withoutImage(action);
    case 'tap':
      return `(你拍了拍对方${action.suffix ?? ''})`;
    case 'transfer':
      return narrateTransfer(action, 'assistant', parties);
    case 'red_packet':
      return describeRoleRedPacket(action);
    default:
      return null;
  }
}

/** A role that may not send stickers or taps is not reminded of those that it sent. */
const isLeftOut = ({ type }: StoredAction, frequencies?: Partial<FrequencySettings>): boolean =>
  !SUPPORT_DISPLAY_MESSAGE_TYPES.has(type) ||
  (type === 'sticker' && frequencies?.stickersFrequency === 'never') ||
  (type === 'tap' && frequencies?.pokeFrequency === 'never');

/** Stored messages with narrations in place of what a model cannot read. */
export function transformMessagesForAI(
  messages: readonly LocalMessage[],
  frequencies: Partial<FrequencySettings> | undefined,
  parties: TransferParties,
): LocalMessage[] {
  return messages.flatMap((message) => {
    const action = readContent(message.content);
    if (action.type === 'recalled_message') {
      return [{ ...message, content: describeRecall(message, action) }];
    }
    if (message.role === 'system') return [message];
    if (message.role === 'assistant' && isLeftOut(action, frequencies)) return [];
    const describe = message.role === 'user' ? describeUserAction : describeRoleAction;
    return [{ ...message, content: describe(action, parties) ?? message.content }];
  });
}
