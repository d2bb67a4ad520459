import { phrasebooks } from './phrases';

/**
 * Memories that are saved in Chinese begin with "對方說過：" ("They told me:"). This text looks like a
 * label, such as "记忆：" ("Memories:"), but must not end the field that contains the memories.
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
