import { getGroupLines } from '../ai/companion/group/lines';
import type { Phrasebook } from '../ai/companion/phrases';
import { en } from '../ai/companion/phrases/en';
import { id } from '../ai/companion/phrases/id';
import { ja } from '../ai/companion/phrases/ja';
import { ko } from '../ai/companion/phrases/ko';
import { zhTW } from '../ai/companion/phrases/zhTW';

/** Everything that the companion says in a language, in the same order for all of them. */
const listBubbles = (phrasebook: Phrasebook): string[] => {
  const { topics, ...phrases } = phrasebook;
  return [
    ...topics.flatMap(([, choices]) => choices),
    ...phrases.aboutRole,
    ...phrases.unsure,
    ...phrases.echoes,
    ...phrases.listening,
    ...phrases.askingBack,
    ...phrases.openers,
    ...phrases.forPicture,
    ...phrases.forSticker,
    ...phrases.forGift,
    ...phrases.forTap,
    ...phrases.forRecall,
    ...phrases.forNewBubbles,
    ...phrases.forTransfer,
    ...phrases.returningTransfer,
    ...phrases.forgiving,
    ...phrases.voice,
    ...phrases.sticker,
    ...phrases.comment,
    phrases.status.text,
    phrases.away.text,
    phrases.transferNote,
    ...Object.values(getGroupLines(phrasebook)).flat(),
  ].flatMap((choice) => choice.split(' | '));
};

/** By the codes of the languages. */
export const ownBubbles: Readonly<Record<string, string[]>> = {
  en: listBubbles(en),
  'zh-TW': listBubbles(zhTW),
  ja: listBubbles(ja),
  ko: listBubbles(ko),
  id: listBubbles(id),
};

/** Where a bubble stands in the lists, whichever language it is in: short ones come without one. */
const places = new Map<string, number>();
for (const bubbles of Object.values(ownBubbles)) {
  bubbles.forEach((words, place) => {
    // What is left open stands for words that are nobody's phrase.
    if (!words.includes('{') && !places.has(words)) places.set(words, place);
  });
}

/** Sentences that name another role of a group, with their places. */
const namings = Object.values(ownBubbles).flatMap((bubbles) =>
  bubbles.flatMap((words, place) => {
    if (!words.includes('{name}')) return [];
    const [before, after] = words.split('{name}').map((part) => part.replace(/[?.]/g, '\\$&'));
    return [{ place, pattern: new RegExp(`^${before}([^.,!?。，、！？]{1,40})${after}$`) }];
  }),
);

/** What the companion has said, in another of its languages. */
export function translateOwnWords(text: string, targetLang: string): string | undefined {
  const words = text.trim();
  const bubbles = ownBubbles[targetLang] ?? [];
  const place = places.get(words);
  if (place !== undefined) return bubbles[place];
  const naming = namings.find(({ pattern }) => pattern.test(words));
  const name = naming?.pattern.exec(words)?.[1] ?? '';
  return naming && bubbles[naming.place]?.replace('{name}', () => name);
}
