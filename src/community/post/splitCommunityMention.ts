export interface MentionSegment {
  type: 'text' | 'mention';
  value: string;
}

/** Splits a text at the first mention of the name, so that the mention can be highlighted. */
export function splitCommunityMention(content: string, mentionName?: string): MentionSegment[] {
  const mention = `@${mentionName}`;
  const start = mentionName ? content.indexOf(mention) : -1;
  if (start < 0) return [{ type: 'text', value: content }];
  const segments: MentionSegment[] = [
    { type: 'text', value: content.slice(0, start) },
    { type: 'mention', value: mention },
    { type: 'text', value: content.slice(start + mention.length) },
  ];
  return segments.filter(({ value }) => value !== '');
}
