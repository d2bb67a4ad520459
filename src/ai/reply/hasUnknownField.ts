/** What replies are asked for, and what models write around it. */
const KNOWN = new Set(
  `type content text text_content message url remoteUrl duration thoughts id name image suffix
  amount note currency offense_level status_content leave reason memory_content importance_score
  post_type post_content share_worthy comment_content reply_to
  messages reflection actions reply response role`.split(/\s+/),
);

/** Words that were taken for a field, or for a kind: the object around them was read wrongly. */
export const hasUnknownField = (value: unknown): boolean =>
  typeof value === 'object' &&
  value !== null &&
  Object.entries(value).some(
    ([name, held]) =>
      (!Array.isArray(value) && !KNOWN.has(name)) ||
      (name === 'type' && /\W/.test(String(held))) ||
      hasUnknownField(held),
  );
