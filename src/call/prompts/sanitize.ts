import { withoutSpeaker } from '@/ai/reply/withoutSpeaker';

const QUOTE = '["\'`“”‘’「」『』]';
// From the first quote of a row, so that a model that repeats them holds nobody up.
const QUOTES = new RegExp(`^${QUOTE}+|(?<!${QUOTE})${QUOTE}+$`, 'g');
const ASIDES = /（[^（）]*）|\([^()]*\)|【[^【】]*】|\[[^[\]]*\]/g;

const withoutQuotes = (text: string): string => text.trim().replace(QUOTES, '').trim();

/** What a role is to say, without what nobody says: stage directions, quotation marks, its name. */
export const sanitize = (answer: string, name = ''): string =>
  withoutQuotes(withoutSpeaker(withoutQuotes(answer.replace(ASIDES, '')), name));
