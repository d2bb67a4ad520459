import { givenCategories } from '../../stickers/catalogue';
import { heavyTopics, phrasebooks } from './phrases';
import type { Topic } from './phrases';
import { pick } from './pick';
import type { Situation } from './Situation';
import { findTopic } from './topics';

const comfort = /抱抱|愛|爱/;
const shyness = /害羞|臉紅|脸红/;
const delight = /開心|开心|大笑/;

/** The stickers that fit what the user speaks of. They are named in Chinese, in either script. */
const fitting: Partial<Record<Topic, RegExp>> = {
  sadness: comfort,
  heartbreak: comfort,
  worry: comfort,
  illness: comfort,
  thanks: comfort,
  affection: shyness,
  compliment: shyness,
  joy: delight,
  laughter: delight,
  bedtime: /晚安/,
};

interface Sticker {
  id: string;
  name: string;
}

/** Those that the prompt offers. */
const readOffered = (system: string): Sticker[] => {
  const list = /### 可用表情列表\n(.+)/.exec(system)?.[1];
  return list ? (JSON.parse(list) as Sticker[]) : [];
};

const pickSticker = (stickers: Sticker[], said: string) => {
  const name = pick(
    stickers.map((sticker) => sticker.name),
    said,
  );
  const sticker = stickers.find((one) => one.name === name);
  return sticker ? [{ type: 'sticker', id: sticker.id, name }] : [];
};

/** Who asks for a sticker expects no angry face. */
const isFriendly = ({ name }: Sticker): boolean => {
  const topic = findTopic(name, phrasebooks['zh-TW'].hearing);
  return !topic || !heavyTopics.has(topic);
};

/** One of the stickers that the prompt offers, else one that every account has. */
export function chooseSticker({ system, said }: Situation) {
  const offered = readOffered(system).filter(isFriendly);
  const given = givenCategories.flatMap((category) => category.stickers).filter(isFriendly);
  return pickSticker(offered.length > 0 ? offered : given, said);
}

/** Now and then a feeling is shown, too, when the prompt has a sticker for it. */
export function addSticker({ system, hearing, words, said }: Situation) {
  const topic = findTopic(words, hearing);
  const names = topic && fitting[topic];
  if (!names || Math.random() < 0.5) return [];
  const stickers = readOffered(system).filter(
    ({ name }) => names.test(name) && !said.includes(name),
  );
  return pickSticker(stickers, said);
}
