import { parseMessageContent } from '@/model';

/** Converts a stored message of the user to text for a model. */
export function parseUserMessageContent(content: string): string {
  const action = parseMessageContent(content);
  if (action.type === 'user_image') return action.completion || '(发送了一张图片)';
  return action.type === 'sticker' ? '(发送了一个表情)' : content;
}
