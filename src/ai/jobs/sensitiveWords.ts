import { sensorTrack } from '@/core/analytics';

/** Removes the words that moderation has refused. */
export const stripSensitiveWords = (text: string, words: readonly string[]): string =>
  words.reduce(
    (remainingText, word) => (word ? remainingText.replaceAll(word, '') : remainingText),
    text || '',
  );

/**
 * Sends an analytics event with the words that the app has removed from a role's texts, because
 * moderation has refused them. `isCreate` is true for a new role.
 */
export const trackDeleteWords = (words: readonly string[], isCreate: boolean): void =>
  sensorTrack.track('delete_words', {
    event_info: { action: 'AUTO' },
    content_info: { content: words.join(',') },
    page_info: isCreate ? {} : { type: 'ROLE' },
  });
