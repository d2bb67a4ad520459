/** Type names that the repair never takes for the words of a message. */
const KNOWN_ACTION_TYPES: ReadonlySet<string> = new Set(
  [
    'text',
    'change_status',
    'sticker',
    'voice_message',
    'recalled_message',
    'tap',
    'transfer',
    'ban',
    'create_memory',
    'wx_post',
    'wx_post_draft',
    'wx_comment',
    'wx_like',
    'change_tap_suffix',
    'ignore',
    'update_status',
  ].map((type) => `"${type}"`),
);

const STRING_LITERAL = /"(?:\\[\s\S]|[^"\\])*"/g;
const TRAILING_COMMA = /,\s*([}\]])/g;
const THREE_IN_A_CHAIN = /"(\d+)"\s*:\s*"(\d+)"\s*:\s*"(\d+)"/g;

/**
 * Mends what models get wrong in one JSON object or list: trailing commas, a key written twice
 * and words without their "content" key. While it works, a number stands for each string, so that
 * nobody's words are taken for JSON.
 */
export function repairJsonToken(token: string): string {
  const strings: string[] = [];
  const skeleton = token.replace(STRING_LITERAL, (text) => `"${strings.push(text) - 1}"`);
  const isSame = (a: string, b: string) => strings[Number(a)] === strings[Number(b)];
  const isTypeName = (index: string) => KNOWN_ACTION_TYPES.has(strings[Number(index)]!);

  return skeleton
    .replace(TRAILING_COMMA, '$1')
    .replace(THREE_IN_A_CHAIN, (chain, key, second, value) =>
      isSame(key, second) ? `"${key}":"${value}"` : chain,
    )
    .replace(THREE_IN_A_CHAIN, (chain, key, value, words) =>
      isTypeName(words) ? chain : `"${key}":"${value}","content":"${words}"`,
    )
    .replace(/"(\d+)"/g, (_, index) => strings[Number(index)]!);
}
