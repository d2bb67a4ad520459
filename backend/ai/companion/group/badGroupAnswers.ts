/*
 * Matches the user's words against a table of patterns and returns a canned job result for the
 * first hit, or else whatever `findBadAnswer` finds.
 */
import type { JobResult } from '../../chatJob';
import { findBadAnswer, longText } from '../requests';

/**
 * The job itself succeeds, so only the completion text is bad.
 */
const complete = (completion: string): JobResult => ({ status: 'completed', completion });
/**
 * Both values go in unescaped, so they must already be valid in XML.
 */
const turn = (id: string, sentence: string) =>
  `<response><turn speakerId="${id}"><sentence>${sentence}</sentence></turn></response>`;

/** Words that call up answers as bad models give them to groups. README.md lists them. */
const badAnswers: [RegExp, JobResult][] = [
  [
    /broken xml|壞掉的 ?xml/i,
    complete('<response><turn speakerId="r1"><sentence>This one never en'),
  ],
  [/unknown speaker|不認識的角色/i, complete(turn('r9', 'Nobody here has my name.'))],
  [/plain text answer|純文字的回覆/i, complete('I have forgotten how this is to be written.')],
  [/very long answer|超長的回覆/i, complete(turn('r1', longText))],
];

/**
 * Table order decides: words with both "broken xml" and "unknown speaker" get the truncated XML.
 */
export const findBadGroupAnswer = (words: string): JobResult | undefined =>
  badAnswers.find(([pattern]) => pattern.test(words))?.[1] ?? findBadAnswer([words]);
