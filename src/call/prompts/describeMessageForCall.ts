import { formatTransferAmountForPrompt } from '@/ai';
import { getTrimmedStringOrEmpty } from '@/core/app/json';
import { isCurrentUserId } from '@/core/profile/storedIds';
import {
  parseMessageContent,
  type LocalMessage,
  type MessageContentKind,
  type MessageSenderType,
} from '@/model';

/**
 * The texts that describe a message in the prompts of a call. All fields are undefined if the
 * prompts leave out this kind of message.
 */
interface MessageDescription {
  /** The text of a text message. */
  text?: string;
  /** A short label for any other kind of message, such as "[圖片]" (image). */
  label?: string;
  /** What the sender has done, without the sender's name. For example, "傳了一張圖片" (sent an image). */
  predicate?: string;
}

export type DescribableMessage = Pick<LocalMessage, 'role' | 'content'>;

/**
 * Reads a field of a stored message as trimmed text. Returns '' if the field is missing or is not a
 * string.
 */
type MessageFieldReader = (field: string) => string;

interface MessageDetails {
  readText: MessageFieldReader;
  amount?: number;
  sender: MessageSenderType;
  userId?: string;
}

type MessageDescriber = (details: MessageDetails) => MessageDescription;

export function describeMessageForCall(
  { role, content }: DescribableMessage,
  userId?: string,
): MessageDescription {
  const action = parseMessageContent(content);
  const fields = new Map<string, unknown>(Object.entries(action));
  const amount = fields.get('amount');
  const describe = isKnownMessageType(action.type)
    ? MESSAGE_DESCRIBERS[action.type]
    : returnEmptyDescription;
  return describe({
    readText: (field) => getTrimmedStringOrEmpty(fields.get(field)),
    amount: typeof amount === 'number' ? amount : undefined,
    sender: role,
    userId,
  });
}

const appendDetail = (start: string, separator: string, detail: string): string =>
  detail ? start + separator + detail : start;

const appendTextInQuotationMarks = (start: string, text: string): string =>
  text ? `${start}，內容是「${text}」` : start;

const describeTextMessage: MessageDescriber = ({ readText }) => ({ text: readText('content') });

const describeVoiceMessage: MessageDescriber = ({ readText }) => {
  const text = readText('content') || readText('completion');
  return {
    label: text ? `[語音] ${text}` : '[語音訊息]',
    predicate: appendTextInQuotationMarks('傳了一則語音訊息', text),
  };
};

const describeNudge: MessageDescriber = ({ readText }) => {
  const suffix = readText('suffix');
  return {
    label: appendDetail('[拍一拍]', '對方的 ', suffix),
    predicate: suffix ? `拍了拍 ${suffix}` : '拍了拍對方',
  };
};

const returnEmptyDescription: MessageDescriber = () => ({});

/**
 * The Chinese words for "is" before an amount or a text. Sentences (`predicate`) contain them, as
 * in "金額為 5" (the amount is 5). Short labels leave them out, as in "金額 5".
 */
const CHINESE_WORDS_FOR_IS = {
  predicate: { amount: '為', text: '是' },
  label: { amount: '', text: '' },
};
type DescriptionStyle = keyof typeof CHINESE_WORDS_FOR_IS;

function describeMoney(
  amount: string,
  name: string,
  text: string,
  descriptionStyle: DescriptionStyle,
): string {
  const verbs = CHINESE_WORDS_FOR_IS[descriptionStyle];
  const details = [
    amount && `金額${verbs.amount} ${amount}`,
    text && `${name}${verbs.text}「${text}」`,
  ];
  return details.filter(Boolean).join('，');
}

/**
 * Whether the sender of the message has paid the money. If false, the sender has received the
 * money.
 */
function isTransferPaidByMessageSender({ readText, sender, userId }: MessageDetails): boolean {
  const payerId = readText('transferRoleId');
  if (!payerId) return true;
  // Compare the payer's id with the user's id, not with the role's id, because a role has different
  // ids on the device and on the server.
  const isPaidByUser = isCurrentUserId(payerId, userId);
  return isPaidByUser === (sender !== 'assistant');
}

const describeTransfer: MessageDescriber = (details) => {
  const { amount, readText } = details;
  const money = amount === undefined ? '' : formatTransferAmountForPrompt(amount);
  const describe = (descriptionStyle: DescriptionStyle) =>
    describeMoney(money, '備註', readText('note'), descriptionStyle);
  const isPaid = isTransferPaidByMessageSender(details);
  return {
    label: appendDetail(isPaid ? '[發起轉帳]' : '[收到轉帳]', ' ', describe('label')),
    predicate: appendDetail(
      isPaid ? '發起了一筆轉帳' : '收到了一筆轉帳',
      '，',
      describe('predicate'),
    ),
  };
};

const describeRedPacket: MessageDescriber = ({ amount, readText }) => {
  const money = amount === undefined ? '' : `${amount} Pirra`;
  const blessing = readText('blessing');
  const describe = (descriptionStyle: DescriptionStyle) =>
    blessing
      ? describeMoney(money, '祝福語', blessing, descriptionStyle)
      : describeMoney(money, '名稱', readText('redPacketName'), descriptionStyle);
  return {
    label: appendDetail('[紅包]', ' ', describe('label')),
    predicate: appendDetail('傳了一個紅包', '，', describe('predicate')),
  };
};

const describeCallRecord: MessageDescriber = ({ readText }) => {
  if (readText('status') === 'cancelled') {
    return { label: '[已取消的電話]', predicate: '撥了一通電話，但已取消' };
  }
  const duration = readText('durationText');
  return {
    label: appendDetail('[通話記錄]', ' 通話時間 ', duration),
    predicate: appendDetail('和對方通過電話', '，通話時間為 ', duration),
  };
};

/**
 * Describes each kind of message. "format_error" is an old kind, for replies that could not be
 * parsed.
 */
const MESSAGE_DESCRIBERS: Record<MessageContentKind | 'format_error', MessageDescriber> = {
  text: describeTextMessage,
  format_error: describeTextMessage,
  voice_message: describeVoiceMessage,
  user_voice: describeVoiceMessage,
  user_image({ readText }) {
    const imageDescription = readText('completion');
    return {
      label: appendDetail('[圖片]', ' ', imageDescription),
      predicate: appendTextInQuotationMarks('傳了一張圖片', imageDescription),
    };
  },
  sticker({ readText }) {
    const name = readText('name');
    return {
      label: appendDetail('[貼圖]', ' ', name),
      predicate: appendDetail('傳了一張貼圖', '：', name),
    };
  },
  transfer: describeTransfer,
  red_packet: describeRedPacket,
  call_record: describeCallRecord,
  tap: describeNudge,
  pat_user: describeNudge,
  gift: returnEmptyDescription,
  recalled_message: returnEmptyDescription,
  group_hint: returnEmptyDescription,
};

const isKnownMessageType = (type: string): type is keyof typeof MESSAGE_DESCRIBERS =>
  Object.hasOwn(MESSAGE_DESCRIBERS, type);
