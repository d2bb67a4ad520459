/*
 * Looks up a prepared faulty reply for a message that contains one of the test phrases, in English
 * or Chinese.
 */
import type { JobResult } from '../../chatJob';
import { findRequestedFailure, LONG_TEST_REPLY } from '../actionRequests';

/**
 * Wraps a faulty text as a successful job, so a caller cannot tell from the status.
 */
const createCompletedResult = (completion: string): JobResult => ({
  status: 'completed',
  completion,
});
/**
 * The id is not checked against the group, which is how `r9` can name a speaker who does not
 * exist.
 */
const createTurn = (id: string, sentence: string) =>
  `<response><turn speakerId="${id}"><sentence>${sentence}</sentence></turn></response>`;

/** Phrases that trigger invalid replies in groups, for testing. */
const groupFailureRequests: [RegExp, JobResult][] = [
  [
    /broken xml|壞掉的 ?xml/i,
    createCompletedResult('<response><turn speakerId="r1"><sentence>This one never en'),
  ],
  [
    /unknown speaker|不認識的角色/i,
    createCompletedResult(createTurn('r9', 'Nobody here has my name.')),
  ],
  [
    /plain text answer|純文字的回覆/i,
    createCompletedResult('I have forgotten how this is to be written.'),
  ],
  [/very long answer|超長的回覆/i, createCompletedResult(createTurn('r1', LONG_TEST_REPLY))],
];

/**
 * The group's own phrases come first; `findRequestedFailure` is asked only if none of them
 * matches.
 */
export const findRequestedGroupFailure = (text: string): JobResult | undefined =>
  groupFailureRequests.find(([pattern]) => pattern.test(text))?.[1] ?? findRequestedFailure([text]);
