import { readContent, type ContentKind, type LocalMessage } from '@/model';
import { toContentFields, type ContentFields } from './contentFields';
import { describeRedPacket, describeTransfer, hasWriterPaid } from './money';

/** What a message comes to in a call's prompts. */
interface Telling {
  /** What somebody wrote. */
  words?: string;
  /** What else it is, in short. */
  note?: string;
  /** The same as a deed, to follow the name of who did it. */
  deed?: string;
}

export type ToldMessage = Pick<LocalMessage, 'role' | 'content'>;
type Tell = (fields: ContentFields, role: ToldMessage['role'], userId?: string) => Telling;

const add = (start: string, mark: string, words: string) => (words ? start + mark + words : start);
const addQuote = (deed: string, words: string) => add(deed, '，內容是', words && `「${words}」`);

const tellWords: Tell = ({ read }) => ({ words: read('content') });

const tellVoice: Tell = ({ read }) => {
  const said = read('content') || read('completion');
  return { note: said ? `[語音] ${said}` : '[語音訊息]', deed: addQuote('傳了一則語音訊息', said) };
};

const tellTap: Tell = ({ read }) => {
  const suffix = read('suffix');
  return {
    note: add('[拍一拍]', '對方的 ', suffix),
    deed: `拍了拍${suffix ? ` ${suffix}` : '對方'}`,
  };
};

/** A call does not speak of it. */
const leaveOut: Tell = () => ({});

/** Beside what is stored today, old chats hold answers that could not be read. */
const TELLINGS: Record<ContentKind | 'format_error', Tell> = {
  text: tellWords,
  format_error: tellWords,
  voice_message: tellVoice,
  user_voice: tellVoice,
  user_image({ read }) {
    const seen = read('completion');
    return { note: add('[圖片]', ' ', seen), deed: addQuote('傳了一張圖片', seen) };
  },
  sticker({ read }) {
    const name = read('name');
    return { note: add('[貼圖]', ' ', name), deed: add('傳了一張貼圖', '：', name) };
  },
  transfer(fields, role, userId) {
    const hasPaid = hasWriterPaid(fields, role, userId);
    return {
      note: add(hasPaid ? '[發起轉帳]' : '[收到轉帳]', ' ', describeTransfer(fields, 'note')),
      deed: add(
        hasPaid ? '發起了一筆轉帳' : '收到了一筆轉帳',
        '，',
        describeTransfer(fields, 'sentence'),
      ),
    };
  },
  red_packet: (fields) => ({
    note: add('[紅包]', ' ', describeRedPacket(fields, 'note')),
    deed: add('傳了一個紅包', '，', describeRedPacket(fields, 'sentence')),
  }),
  call_record({ read }) {
    if (read('status') === 'cancelled') {
      return { note: '[已取消的電話]', deed: '撥了一通電話，但已取消' };
    }
    const duration = read('durationText');
    return {
      note: add('[通話記錄]', ' 通話時間 ', duration),
      deed: add('和對方通過電話', '，通話時間為 ', duration),
    };
  },
  tap: tellTap,
  pat_user: tellTap,
  gift: leaveOut,
  recalled_message: leaveOut,
  group_hint: leaveOut,
};

const isKnown = (type: string): type is keyof typeof TELLINGS => Object.hasOwn(TELLINGS, type);

/** Says of a message what the one on the phone should know of it. */
export function tellMessage({ role, content }: ToldMessage, userId?: string): Telling {
  const action = readContent(content);
  const tell = isKnown(action.type) ? TELLINGS[action.type] : leaveOut;
  return tell(toContentFields(action), role, userId);
}
