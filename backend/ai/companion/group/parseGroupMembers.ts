import { choosePhrasebook, wantsSimplified } from '../phrases';
import type { Phrasebook } from '../phrases';
import { addFullStop, getFirstParagraphSentences } from '../sentences';
import { getGroupChatPhrases } from './lines';
import type { GroupChatPhrases } from './lines';

/** A member of the group, as the prompt describes it. */
export interface GroupMember {
  /** The member's short id in the reply, such as "r1". */
  id: string;
  name: string;
  phrases: Phrasebook;
  /**
   * Whether the member writes Simplified Chinese. The replies are prepared in Traditional Chinese,
   * so they must then be converted.
   */
  isSimplified: boolean;
  lines: GroupChatPhrases;
  facts: string[];
  sayings: string[];
}

const MEMBER_DESCRIPTION_PATTERN =
  /^(.+)（(r\d+)）\n- 回覆語言：必須使用(.+)回覆\n(?:- (?!角色小卡：).*\n)*- 角色小卡：(.*)$/gm;

export const parseGroupMembers = (system: string): GroupMember[] =>
  [...system.matchAll(MEMBER_DESCRIPTION_PATTERN)].map(
    ([, name = '', id = '', language = '', card = '']) => {
      const phrases = choosePhrasebook([language], '');
      return {
        id,
        name,
        phrases,
        isSimplified: wantsSimplified([language]),
        lines: getGroupChatPhrases(phrases),
        ...parseRoleCard(card, phrases),
      };
    },
  );

/** Reads a member's sayings and facts from `card`, the description of the member in the prompt. */
function parseRoleCard(card: string, phrases: Phrasebook): Pick<GroupMember, 'facts' | 'sayings'> {
  const habits = /[.!?。！？]。([^。]*[;；][^。]*)。/.exec(card)?.[1] ?? '';
  return {
    sayings: habits
      .split(/[;；]/)
      .map((habit) => addFullStop(habit.trim()))
      .filter((habit) => habit.length > 1),
    facts: getFirstParagraphSentences(card)
      .filter((sentence) => /^(You |你|妳|あなた|너는|당신은|Kamu ).*[.!?。！？]$/.test(sentence))
      .map((sentence) => phrases.toFirstPerson(sentence)),
  };
}
