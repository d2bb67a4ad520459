import type { LocalMessage } from '@/model';
import { describeRedPacket, describeTransfer, hasWriterPaid } from './money';
import { readContent, type ContentFields } from './readContent';

type ToldMessage = Pick<LocalMessage, 'role' | 'content'>;

const add = (deed: string, mark: string, words: string) => (words ? deed + mark + words : deed);
const addQuote = (deed: string, words: string) => add(deed, '，內容是', words && `「${words}」`);

/** What somebody did in the chat without writing; empty for what is not worth telling. */
function tellDeed(fields: ContentFields, role: ToldMessage['role'], userId?: string): string {
  const { read } = fields;
  switch (read('type')) {
    case 'voice_message':
    case 'user_voice':
      return addQuote('傳了一則語音訊息', read('content') || read('completion'));
    case 'user_image':
      return addQuote('傳了一張圖片', read('completion'));
    case 'sticker':
      return add('傳了一張貼圖', '：', read('name'));
    case 'transfer': {
      const deed = hasWriterPaid(fields, role, userId) ? '發起了一筆轉帳' : '收到了一筆轉帳';
      return add(deed, '，', describeTransfer(fields, 'sentence'));
    }
    case 'red_packet':
      return add('傳了一個紅包', '，', describeRedPacket(fields, 'sentence'));
    case 'call_record':
      return read('status') === 'cancelled'
        ? '撥了一通電話，但已取消'
        : add('和對方通過電話', '，通話時間為 ', read('durationText'));
    case 'tap':
    case 'pat_user':
      return `拍了拍${read('suffix') ? ` ${read('suffix')}` : '對方'}`;
    default:
      return '';
  }
}

interface Speakers {
  selfName?: string;
  peerName?: string;
  peerId?: string;
}

/** The chat told line by line, the role as "self" and the user as "peer". */
export function formatRecentMessagesForOpening(
  messages: readonly ToldMessage[],
  { selfName = '你', peerName = '對方', peerId }: Speakers,
): string {
  const tell = ({ role, content }: ToldMessage) => {
    const speaker = role === 'assistant' ? selfName : peerName;
    const fields = readContent(content);
    const isText = !fields || ['text', 'format_error'].includes(fields.read('type'));
    const words = fields ? fields.read('content') : content.trim();
    if (isText) return words && `${speaker}: ${words}`;
    const deed = tellDeed(fields, role, peerId);
    return deed && speaker + deed;
  };
  return messages.map(tell).filter(Boolean).join('\n');
}
