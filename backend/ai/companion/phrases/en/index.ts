import { replaceWords } from '../phrasebook';
import type { Phrasebook } from '../phrasebook';
import { roleQuestionLines } from './roleQuestionLines';
import { englishPatterns } from './englishPatterns';
import { lines } from './lines';
import { eventLines } from './eventLines';
import { remarkLines } from './remarkLines';
import { abbreviations } from './abbreviations';
import { subjectLines } from './subjectLines';
import { replaceYou, toFirstPerson } from './toFirstPerson';

export const englishPhrasebook: Phrasebook = {
  patterns: englishPatterns,
  answers: { ...remarkLines, ...roleQuestionLines, ...subjectLines },
  ...lines,
  ...eventLines,
  factPatterns: {
    self: /./,
    work: /^I (am the|draw|host|run|study|repair|tune|look after|am captain)|\b(work|job|conductor|detective|nurse)\b/i,
    home: /\b(live|floor|flat|home|house|town|inn)\b/i,
    origin: /\b(grew up|born|island|were nine|was nine|from [A-Z])/,
    pets: /\b(cats?|dogs?|pets?|pupp\w+|kittens?|parrot|raven|rabbit|hamster|goose)\b/i,
    family:
      /\b(sisters?|brothers?|married|parents|mother|father|grand\w+|daughters?|sons?|children|family|twin)\b/i,
    food: /\b(cook|soup|coffee|cereal|bread|pancakes|bun|marmalade|tomatoes)\b/i,
    music: /\b(cello|piano|records|band|recordings|radio|hum)\b/i,
    hobbies: /\b(learning|collect|repair|cycle|list|built|sundays|swim|chess|keep a tin)\b/i,
  },
  mentionsWriting:
    /\b((had to|have|ve) read|read that again|reading that|you (wrote|write)|writes back|wrote to you|the keys)\b/i,
  comma: ', ',
  normalize: (text) => replaceWords(text.replaceAll('’', "'"), abbreviations).trim(),
  swapPersons: (text) =>
    replaceWords(text, {
      "i'm": 'you are',
      'i am': 'you are',
      "i've": 'you have',
      "i'll": 'you will',
      "i'd": 'you would',
      'i was': 'you were',
      i: 'you',
      me: 'you',
      my: 'your',
      mine: 'yours',
      myself: 'yourself',
      we: 'you',
      us: 'you',
      our: 'your',
      "you're": 'I am',
      "you've": 'I have',
      "you'll": 'I will',
      "you'd": 'I would',
      'you are': 'I am',
      'you were': 'I was',
      you: replaceYou,
      your: 'my',
      yours: 'mine',
      yourself: 'myself',
    }),
  toFirstPerson,
};
