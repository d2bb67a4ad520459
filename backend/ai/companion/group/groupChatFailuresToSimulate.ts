/*
 * Lets a tester provoke an unusable group reply with a set phrase: the first pattern that matches
 * the text decides which prepared result comes back.
 */
import type { AiJobResult } from '../../chatJob';
import { findReplyFailureToSimulate, LONG_TEST_REPLY } from '../roleActionsByTesterCommand';

/**
 * The job counts as completed even though its text is unusable, so the fault only shows when the
 * text is parsed.
 */
const createCompletedResult = (completion: string): AiJobResult => ({
  status: 'completed',
  completion,
});
/**
 * Inserts `sentence` without escaping, so it must not contain XML special characters.
 */
const createGroupMessageXml = (id: string, sentence: string) =>
  `<response><turn speakerId="${id}"><sentence>${sentence}</sentence></turn></response>`;

/**
 * For testing: phrases that the user can write in a group, each with the invalid reply that the
 * backend then returns.
 */
const groupChatFailuresToSimulate: [RegExp, AiJobResult][] = [
  [
    /broken xml|壞掉的 ?xml/i,
    createCompletedResult('<response><turn speakerId="r1"><sentence>This one never en'),
  ],
  [
    /unknown speaker|不認識的角色/i,
    createCompletedResult(createGroupMessageXml('r9', 'Nobody here has my name.')),
  ],
  [
    /plain text answer|純文字的回覆/i,
    createCompletedResult('I have forgotten how this is to be written.'),
  ],
  [
    /very long answer|超長的回覆/i,
    createCompletedResult(createGroupMessageXml('r1', LONG_TEST_REPLY)),
  ],
];

/**
 * Patterns match anywhere in the text. Without a match, `findReplyFailureToSimulate` decides.
 */
export const findGroupChatFailureToSimulate = (text: string): AiJobResult | undefined =>
  groupChatFailuresToSimulate.find(([pattern]) => pattern.test(text))?.[1] ??
  findReplyFailureToSimulate([text]);
