import type { Member } from './readMembers';

export interface UserMessage {
  words: string;
  /** Whom it is meant for, in the order in which they are named; nobody when it is for all. */
  addressed: Member[];
}

const EVERYONE = '@所有人';

/** A message as the group's history tells it, after the name of the user. */
export function readUserMessage(told: string, members: Member[]): UserMessage {
  const [, hint = '', quoted = '', body = ''] =
    /^(?:\[@(.+?)\] )?(?:\[引用(.{1,100}?)的訊息：「.*?」\])?(.*)$/s.exec(told) ?? [];
  const tapped = /^我拍了拍「(.+?)」/.exec(body)?.[1];
  const named = [...hint.split('、'), quoted, tapped].flatMap((name) =>
    members.filter((member) => member.name === name),
  );
  return {
    words: toWords(body, members, named),
    addressed: [
      ...new Set(
        body.includes(EVERYONE) ? members : named.length > 0 ? named : findNames(body, members),
      ),
    ],
  };
}

/** Those whom the words call by their names. */
const findNames = (words: string, members: Member[]): Member[] =>
  members
    // A single letter is more often a word than a name.
    .filter(({ name }) => name.length > 1)
    .map((member) => ({ member, at: words.search(toPattern(member.name)) }))
    .filter(({ at }) => at >= 0)
    .sort((a, b) => a.at - b.at)
    .map(({ member }) => member);

/** The name as a word of its own, where words are parted at all. */
function toPattern(name: string): RegExp {
  const escaped = name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  return new RegExp(`(?<![a-z0-9])${escaped}(?![a-z0-9])`, 'i');
}

/**
 * What was done without words, as chats with one role tell of it; and words without the names, as
 * if they were said to one.
 */
function toWords(body: string, members: Member[], named: Member[]): string {
  const sticker = /^我傳了一張貼圖(?:「(.*)」)?$/s.exec(body);
  if (sticker) return `[貼圖：${sticker[1] ?? ''}]`;
  if (body.startsWith('我拍了拍「'))
    return named.length > 0 ? '(对方拍了拍你)' : '(对方拍了拍别人)';
  if (body.startsWith('[圖片]')) return `(对方发送了一张图片${body.slice(4)})`;
  const spoken = body.replace(/^\[語音\] ?/, '');
  const names = members.map(({ name }) => name).sort((a, b) => b.length - a.length);
  return [...names, EVERYONE.slice(1)]
    .reduce((words, name) => words.replaceAll(`@${name}`, ''), spoken || '(对方发送了一段语音)')
    .replace(LONE_COMMAS, '')
    .replace(/(?<=\byou) (all|both|guys)\b|(?<=[你妳])們|(?<=너)희들?/gi, '')
    .replace(/\bkalian\b/gi, 'kamu')
    .trim();
}

/** They parted a name from the words before or after it. */
const LONE_COMMAS = /^[\s,，、]+|[\s,，、]+(?=[.!?。！？~～]*\s*$)/g;
