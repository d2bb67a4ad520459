import type { GroupMember } from './parseGroupMembers';

export interface UserMessage {
  text: string;
  /** The mentioned members, in order of mention. Empty if the message is for everybody. */
  mentioned: GroupMember[];
}

const EVERYONE_MENTION = '@所有人';

/**
 * Returns the text of a user's message, and the members whom it mentions. `historyItem` is an entry
 * of the group's history, without the user's name.
 */
export function parseUserMessage(historyItem: string, members: GroupMember[]): UserMessage {
  const [, hint = '', quoted = '', body = ''] =
    /^(?:\[@(.+?)\] )?(?:\[引用(.{1,100}?)的訊息：「.*?」\])?(.*)$/s.exec(historyItem) ?? [];
  const tapped = /^我拍了拍「(.+?)」/.exec(body)?.[1];
  const addressedMembers = [...hint.split('、'), quoted, tapped].flatMap((name) =>
    members.filter((member) => member.name === name),
  );
  return {
    text: rewriteGroupMessageAsPrivate(body, members, addressedMembers),
    mentioned: [
      ...new Set(
        body.includes(EVERYONE_MENTION)
          ? members
          : addressedMembers.length > 0
            ? addressedMembers
            : findMentionedMembers(body, members),
      ),
    ],
  };
}

/** Returns the members whose names occur in the text, in order of appearance. */
const findMentionedMembers = (text: string, members: GroupMember[]): GroupMember[] =>
  members
    // Ignore names with only one character, because they often match ordinary words: the name "A"
    // would match the article "a".
    .filter(({ name }) => name.length > 1)
    .map((member) => ({ member, position: text.search(createNamePattern(member.name)) }))
    .filter(({ position }) => position >= 0)
    .sort((a, b) => a.position - b.position)
    .map(({ member }) => member);

/**
 * Creates a pattern that finds the name, but not inside a longer Latin word: "Al" is not found in
 * "also". Chinese characters may stand next to the name, because Chinese has no spaces.
 */
function createNamePattern(name: string): RegExp {
  const escaped = name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  return new RegExp(`(?<![a-z0-9])${escaped}(?![a-z0-9])`, 'i');
}

/**
 * Converts a message from a group chat to the format of private chats. For example, removes
 * mentions such as "@Mika".
 */
function rewriteGroupMessageAsPrivate(
  body: string,
  members: GroupMember[],
  addressedMembers: GroupMember[],
): string {
  const sticker = /^我傳了一張貼圖(?:「(.*)」)?$/s.exec(body);
  if (sticker) return `[貼圖：${sticker[1] ?? ''}]`;
  if (body.startsWith('我拍了拍「'))
    return addressedMembers.length > 0 ? '(对方拍了拍你)' : '(对方拍了拍别人)';
  if (body.startsWith('[圖片]')) return `(对方发送了一张图片${body.slice(4)})`;
  const spoken = body.replace(/^\[語音\] ?/, '');
  const names = members.map(({ name }) => name).sort((a, b) => b.length - a.length);
  return [...names, EVERYONE_MENTION.slice(1)]
    .reduce((text, name) => text.replaceAll(`@${name}`, ''), spoken || '(对方发送了一段语音)')
    .replace(COMMAS_AROUND_NAME_PATTERN, '')
    .replace(/(?<=\byou) (all|both|guys)\b|(?<=[你妳])們|(?<=너)희들?/gi, '')
    .replace(/\bkalian\b/gi, 'kamu')
    .trim();
}

/**
 * Matches commas and spaces at the start of a text, at its end, and before its final punctuation.
 * Removing a mention leaves such commas: "Hello, @Mika!" becomes "Hello, !".
 */
const COMMAS_AROUND_NAME_PATTERN = /^[\s,，、]+|[\s,，、]+(?=[.!?。！？~～]*\s*$)/g;
