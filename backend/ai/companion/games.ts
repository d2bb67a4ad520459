import type { Phrasebook } from './phrases';
import type { Situation } from './Situation';

/** What the role says when it proposes a game to somebody who is bored, and how it goes on. */
const getGames = ({ answers, guessingLie, guessingDay }: Phrasebook) =>
  [guessingLie, guessingDay].map((lines, at) => ({
    proposal: answers.boredom[at]!.split(' | ').at(-1)!,
    lines,
  }));

export const isGame = (said: string, phrases: Phrasebook): boolean =>
  getGames(phrases).some(({ proposal }) => said.endsWith(proposal));

/** The role's part in a game that the user has taken up. */
export const playOn = ({ phrases, question }: Situation): readonly string[] | undefined =>
  getGames(phrases).find(({ proposal }) => question.endsWith(proposal))?.lines;
