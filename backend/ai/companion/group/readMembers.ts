import { choosePhrasebook } from '../phrases';
import type { Phrasebook } from '../phrases';
import { toSentences, withFullStop } from '../sentences';
import { getGroupLines } from './lines';
import type { GroupLines } from './lines';

/** A role of the group as the prompt introduces it. */
export interface Member {
  /** What the reply calls it, such as "r1". */
  id: string;
  name: string;
  phrases: Phrasebook;
  lines: GroupLines;
  facts: string[];
  habits: string[];
}

const introduction =
  /^(.+)（(r\d+)）\n- 回覆語言：必須使用(.+)回覆\n(?:- (?!角色小卡：).*\n)*- 角色小卡：(.*)$/gm;

export const readMembers = (system: string): Member[] =>
  [...system.matchAll(introduction)].map(([, name = '', id = '', language = '', card = '']) => {
    const phrases = choosePhrasebook([language], '');
    return { id, name, phrases, lines: getGroupLines(phrases), ...readCard(card, phrases) };
  });

/**
 * A card says how the role talks, then what it likes to say, parted by semicolons, and how its
 * persona begins. Only what surely is the latter two can be said aloud.
 */
function readCard(card: string, phrases: Phrasebook): Pick<Member, 'facts' | 'habits'> {
  const habits = /[.!?。！？]。([^。]*[;；][^。]*)。/.exec(card)?.[1] ?? '';
  return {
    habits: habits
      .split(/[;；]/)
      .map((habit) => withFullStop(habit.trim()))
      .filter((habit) => habit.length > 1),
    facts: toSentences(card)
      .filter((sentence) => /^(You |你|妳|あなた|너는|당신은|Kamu ).*[.!?。！？]$/.test(sentence))
      .map((sentence) => phrases.toFirstPerson(sentence)),
  };
}
