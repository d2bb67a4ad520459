import { sensorTrack } from '@/core/analytics';

/** The text without the words that the moderation named. */
export const stripSensitiveWords = (text: string, words: readonly string[]): string =>
  words.reduce((rest, word) => (word ? rest.replaceAll(word, '') : rest), text || '');

/** Reports words that were removed from a role's fields without asking. */
export const trackDeleteWords = (words: readonly string[], isCreate: boolean): void =>
  sensorTrack.track('delete_words', {
    event_info: { action: 'AUTO' },
    content_info: { content: words.join(',') },
    page_info: isCreate ? {} : { type: 'ROLE' },
  });
