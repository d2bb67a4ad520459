import { readContent } from '@/model';

/** A message of the user in words, for a role that has to decide on it. */
export function parseUserMessageContent(content: string): string {
  const action = readContent(content);
  if (action.type === 'user_image') return action.completion || '(发送了一张图片)';
  return action.type === 'sticker' ? '(发送了一个表情)' : content;
}
