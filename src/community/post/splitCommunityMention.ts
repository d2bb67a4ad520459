export interface MentionSegment {
  type: 'text' | 'mention';
  value: string;
}

/** Splits a text at the first mention of the name, so that the mention can be highlighted. */
export function splitCommunityMention(content: string, mentionName?: string): MentionSegment[] {
  const mention = `@${mentionName}`;
  const at = mentionName ? content.indexOf(mention) : -1;
  if (at < 0) return [{ type: 'text', value: content }];
  const segments: MentionSegment[] = [
    { type: 'text', value: content.slice(0, at) },
    { type: 'mention', value: mention },
    { type: 'text', value: content.slice(at + mention.length) },
  ];
  return segments.filter(({ value }) => value !== '');
}
