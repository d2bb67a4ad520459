import { phrasebooks } from './phrases';

/**
 * The text with which the built-in companion begins each memory in Chinese. The text ends with a
 * colon, like a label, but `getPromptField` must not treat it as the label of the next field.
 */
const MEMORY_PREFIX = phrasebooks['zh-TW'].memory.replace('{words}', '');

/**
 * Returns the text after a label such as "记忆：" in a prompt. The text can have several lines, and
 * ends before the next label, heading or note about a missing setting. Returns "" if the prompt has
 * none of the labels.
 */
export function getPromptField(prompt: string, labels: string[]): string {
  const field = new RegExp(
    `^(?:${labels.join('|')})：(.*(?:\\n(?!#|你还没有设置|(?!${MEMORY_PREFIX})[\\u4e00-\\u9fff／]{2,8}：).*)*)`,
    'm',
  ).exec(prompt)?.[1];
  if (field === undefined) return '';
  const isQuoted = field.startsWith('"');
  return isQuoted ? (JSON.parse(field.split('\n')[0] ?? '""') as string) : field;
}
