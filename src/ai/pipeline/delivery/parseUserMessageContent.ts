import { parseMessageContent } from '@/model';

/** Describes a message of the user in words, for prompts about a decision. */
export function parseUserMessageContent(content: string): string {
  const action = parseMessageContent(content);
  if (action.type === 'user_image') return action.completion || '(发送了一张图片)';
  return action.type === 'sticker' ? '(发送了一个表情)' : content;
}
