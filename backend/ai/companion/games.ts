import type { Phrasebook } from './phrases';
import type { ParsedPrompt } from './ParsedPrompt';

interface ChatGame {
  /** The end of the message in which the role proposes the game to a bored user. */
  proposal: string;
  /** The role's possible replies to the user's first move. */
  moves: readonly string[];
}

const getChatGames = ({ answers, guessingLie, guessingDay }: Phrasebook): ChatGame[] => {
  const [lieProposal, dayProposal] = answers.boredom.map((line) => line.split(' | ').at(-1) ?? '');
  return [
    { proposal: lieProposal ?? '', moves: guessingLie },
    { proposal: dayProposal ?? '', moves: guessingDay },
  ];
};

export const endsWithGameProposal = (text: string, phrases: Phrasebook): boolean =>
  getChatGames(phrases).some(({ proposal }) => text.endsWith(proposal));

/** Returns the possible next moves of the role if its last reply proposed a game. */
export const findGameReplies = ({
  phrases,
  lastQuestion,
}: ParsedPrompt): readonly string[] | undefined =>
  getChatGames(phrases).find(({ proposal }) => lastQuestion.endsWith(proposal))?.moves;
