import { phrasebooks, toSimplified } from './phrases';

const MEMORY_PREFIX = phrasebooks['zh-TW'].memory.replace('{words}', '');

/**
 * Memories in Chinese begin with "對方說過：" or "对方说过：" ("They told me:"). `getPromptField` must
 * not mistake this text for the label of the next field, such as "记忆：" ("Memories:").
 */
const MEMORY_PREFIX_PATTERN = `${MEMORY_PREFIX}|${toSimplified(MEMORY_PREFIX)}`;

/**
 * Returns the text after a label such as "记忆：" in a prompt, up to the next label, heading or note
 * about a missing setting.
 */
export function getPromptField(prompt: string, labels: string[]): string {
  const field = new RegExp(
    `^(?:${labels.join('|')})：(.*(?:\\n(?!#|你还没有设置|(?!${MEMORY_PREFIX_PATTERN})[\\u4e00-\\u9fff／]{2,8}：).*)*)`,
    'm',
  ).exec(prompt)?.[1];
  if (field === undefined) return '';
  const isQuoted = field.startsWith('"');
  return isQuoted ? (JSON.parse(field.split('\n')[0] ?? '""') as string) : field;
}
