import type { LocalMessage } from '@/model';
import { describeRedPacket, describeTransfer, hasWriterPaid } from './money';
import { readContent } from './readContent';

const note = (label: string, words: string) => `[${label}] ${words}`.trimEnd();

/** A message in a few words, for the chat that a call begins with; empty for kinds that say nothing. */
export function formatMessageContent(
  { role, content }: Pick<LocalMessage, 'role' | 'content'>,
  { peerId }: { peerId?: string },
): string {
  const fields = readContent(content);
  if (!fields) return content.trim();
  const { read } = fields;
  switch (read('type')) {
    case 'text':
    case 'format_error':
      return read('content');
    case 'voice_message':
    case 'user_voice': {
      const words = read('content') || read('completion');
      return words ? note('語音', words) : '[語音訊息]';
    }
    case 'user_image':
      return note('圖片', read('completion'));
    case 'sticker':
      return note('貼圖', read('name'));
    case 'transfer': {
      const label = hasWriterPaid(fields, role, peerId) ? '發起轉帳' : '收到轉帳';
      return note(label, describeTransfer(fields, 'note'));
    }
    case 'red_packet':
      return note('紅包', describeRedPacket(fields, 'note'));
    case 'call_record': {
      if (read('status') === 'cancelled') return '[已取消的電話]';
      const duration = read('durationText');
      return note('通話記錄', duration && `通話時間 ${duration}`);
    }
    case 'tap':
    case 'pat_user': {
      const suffix = read('suffix');
      return suffix ? `[拍一拍]對方的 ${suffix}` : '[拍一拍]';
    }
    default:
      return '';
  }
}
