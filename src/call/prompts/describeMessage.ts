import { formatTransferAmountForPrompt } from '@/ai';
import { toTrimmedText } from '@/core/app/json';
import { isCurrentUserId } from '@/core/profile/storedIds';
import {
  parseMessageContent,
  type ContentKind,
  type LocalMessage,
  type MessageRole,
} from '@/model';

/**
 * How the prompts of a call describe a message. The texts are empty for kinds that the prompts
 * leave out.
 */
interface MessageDescription {
  /** The text of a text message. */
  text?: string;
  /** A short label for any other kind of message, such as "[圖片]" (image). */
  label?: string;
  /** The end of a sentence that begins with the sender's name, such as "傳了一張圖片" (sent an image). */
  predicate?: string;
}

export type DescribableMessage = Pick<LocalMessage, 'role' | 'content'>;

/**
 * Returns a field of a stored message as trimmed text, or '' if there is none. Stored messages are
 * not validated, and old ones lack newer fields.
 */
type ReadText = (field: string) => string;

interface MessageDetails {
  readText: ReadText;
  amount?: number;
  sender: MessageRole;
  userId?: string;
}

type Describe = (details: MessageDetails) => MessageDescription;

/** Describes a message for the prompts of a call. */
export function describeMessage(
  { role, content }: DescribableMessage,
  userId?: string,
): MessageDescription {
  const action = parseMessageContent(content);
  const fields = new Map<string, unknown>(Object.entries(action));
  const amount = fields.get('amount');
  const describe = isKnownKind(action.type) ? DESCRIPTIONS[action.type] : describeNothing;
  return describe({
    readText: (field) => toTrimmedText(fields.get(field)),
    amount: typeof amount === 'number' ? amount : undefined,
    sender: role,
    userId,
  });
}

const appendDetail = (start: string, separator: string, detail: string): string =>
  detail ? start + separator + detail : start;

const appendQuote = (start: string, text: string): string =>
  text ? `${start}，內容是「${text}」` : start;

const describeText: Describe = ({ readText }) => ({ text: readText('content') });

const describeVoice: Describe = ({ readText }) => {
  const text = readText('content') || readText('completion');
  return {
    label: text ? `[語音] ${text}` : '[語音訊息]',
    predicate: appendQuote('傳了一則語音訊息', text),
  };
};

const describeNudge: Describe = ({ readText }) => {
  const suffix = readText('suffix');
  return {
    label: appendDetail('[拍一拍]', '對方的 ', suffix),
    predicate: suffix ? `拍了拍 ${suffix}` : '拍了拍對方',
  };
};

const describeNothing: Describe = () => ({});

/** A predicate follows a name, so it needs a verb. A label has no verb. */
const VERBS = { predicate: { amount: '為', text: '是' }, label: { amount: '', text: '' } };
type Form = keyof typeof VERBS;

function describeMoney(amount: string, name: string, text: string, form: Form): string {
  const verbs = VERBS[form];
  const details = [
    amount && `金額${verbs.amount} ${amount}`,
    text && `${name}${verbs.text}「${text}」`,
  ];
  return details.filter(Boolean).join('，');
}

/**
 * Whether the sender of a transfer message has paid. The receiver also sends a transfer message, to
 * accept the transfer.
 */
function isPaidBySender({ readText, sender, userId }: MessageDetails): boolean {
  const payerId = readText('transferRoleId');
  if (!payerId) return true;
  // Compare with the user's id, since the role has different ids on the device and on the server.
  const isPaidByUser = isCurrentUserId(payerId, userId);
  return isPaidByUser === (sender !== 'assistant');
}

const describeTransfer: Describe = (details) => {
  const { amount, readText } = details;
  const money = amount === undefined ? '' : formatTransferAmountForPrompt(amount);
  const describe = (form: Form) => describeMoney(money, '備註', readText('note'), form);
  const isPaid = isPaidBySender(details);
  return {
    label: appendDetail(isPaid ? '[發起轉帳]' : '[收到轉帳]', ' ', describe('label')),
    predicate: appendDetail(
      isPaid ? '發起了一筆轉帳' : '收到了一筆轉帳',
      '，',
      describe('predicate'),
    ),
  };
};

const describeRedPacket: Describe = ({ amount, readText }) => {
  const money = amount === undefined ? '' : `${amount} Pirra`;
  const blessing = readText('blessing');
  const describe = (form: Form) =>
    blessing
      ? describeMoney(money, '祝福語', blessing, form)
      : describeMoney(money, '名稱', readText('redPacketName'), form);
  return {
    label: appendDetail('[紅包]', ' ', describe('label')),
    predicate: appendDetail('傳了一個紅包', '，', describe('predicate')),
  };
};

const describeCallRecord: Describe = ({ readText }) => {
  if (readText('status') === 'cancelled') {
    return { label: '[已取消的電話]', predicate: '撥了一通電話，但已取消' };
  }
  const duration = readText('durationText');
  return {
    label: appendDetail('[通話記錄]', ' 通話時間 ', duration),
    predicate: appendDetail('和對方通過電話', '，通話時間為 ', duration),
  };
};

/** Includes "format_error", an old kind for replies that could not be parsed. */
const DESCRIPTIONS: Record<ContentKind | 'format_error', Describe> = {
  text: describeText,
  format_error: describeText,
  voice_message: describeVoice,
  user_voice: describeVoice,
  user_image({ readText }) {
    const imageDescription = readText('completion');
    return {
      label: appendDetail('[圖片]', ' ', imageDescription),
      predicate: appendQuote('傳了一張圖片', imageDescription),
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
  gift: describeNothing,
  recalled_message: describeNothing,
  group_hint: describeNothing,
};

const isKnownKind = (type: string): type is keyof typeof DESCRIPTIONS =>
  Object.hasOwn(DESCRIPTIONS, type);
