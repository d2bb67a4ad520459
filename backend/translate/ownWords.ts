import { en } from '../ai/companion/phrases/en';
import type { Phrasebook } from '../ai/companion/phrases';
import { zhTW } from '../ai/companion/phrases/zhTW';

/** Farewells and jokes are each language's own; everything else says the same in both. */
const OWN_TOPICS = [0, 3];

/** Everything that the companion says in a language, in the same order for both. */
const listPhrases = ({ topics, ...phrases }: Phrasebook): string[][] => [
  ...topics.filter((_, index) => !OWN_TOPICS.includes(index)).map(([, choices]) => choices),
  phrases.unsure,
  phrases.listening,
  phrases.askingBack,
  phrases.openers,
  phrases.forPicture,
  phrases.forSticker,
  phrases.forGift,
  phrases.forTap,
  phrases.forRecall,
  phrases.forNewBubbles,
  phrases.forTransfer,
  phrases.returningTransfer,
  phrases.forgiving,
  phrases.voice,
  phrases.sticker,
  phrases.comment,
  [phrases.status.text],
  [phrases.away.text],
  [phrases.transferNote],
];

/** Pairs of bubbles that say the same. */
function pairBubbles(): [string, string][] {
  const chinese = listPhrases(zhTW);
  return listPhrases(en).flatMap((choices, group) =>
    choices.flatMap((choice, index): [string, string][] => {
      const bubbles = choice.split(' | ');
      const others = chinese[group]?.[index]?.split(' | ') ?? [];
      if (bubbles.length !== others.length) return [];
      return bubbles.map((bubble, place) => [bubble, others[place]!]);
    }),
  );
}

const pairs = pairBubbles().filter(([bubble]) => !bubble.includes('{'));
/** By what was said in either language: short words are sent whatever theirs is. */
const wordsIn: Record<string, Map<string, string>> = {
  en: new Map(pairs.flatMap((pair) => pair.map((words) => [words, pair[0]]))),
  'zh-TW': new Map(pairs.flatMap((pair) => pair.map((words) => [words, pair[1]]))),
};

/** What the companion has said, in one of its two main languages. */
export const translateOwnWords = (text: string, targetLang: string): string | undefined =>
  wordsIn[targetLang]?.get(text.trim());
