import type { ChatJob } from '../../chatJob';
import { isHeavyTalk } from '../mood';
import { phrasebooks, recognise } from '../phrases';
import type { Hearing, Phrasebook } from '../phrases';
import { readMemory } from '../told';
import { isStatement, toReadable } from '../topics';
import { findBadGroupAnswer } from './badGroupAnswers';
import { readMembers } from './readMembers';
import type { Member } from './readMembers';
import { readUserMessage } from './readUserMessage';
import type { UserMessage } from './readUserMessage';

/** What the companion understands of a request that several roles answer. */
export interface GroupSituation {
  members: Member[];
  /** What the user has written since the roles last spoke; nothing in a group that is new. */
  messages: UserMessage[];
  /** The language that the user writes in, and what the roles understand of it. */
  userLanguage: Phrasebook;
  heard: Hearing;
  /** What the user has said before, and what of it tells something, the newest first. */
  earlier: UserMessage[];
  told: string[];
  /** The talk is about something that hurts or frightens the user. */
  isHeavy: boolean;
  /** The members' sentences, the newest last. */
  spoken: { speaker: Member; sentence: string }[];
  /** Who has asked the user something that these messages may answer. */
  asker?: Member;
  /** The roles are to say what they will remember. */
  wantsMemories: boolean;
  remembered: string;
}

const USER = '使用者：';

export const isGroupJob = ({ messages }: ChatJob): boolean =>
  messages.some(({ role, content }) => role === 'system' && content.includes('<turn speakerId='));

export function readGroupPrompt({ messages }: ChatJob): GroupSituation {
  const textOf = (isWanted: (content: string) => boolean) =>
    messages.find(({ role, content }) => role !== 'system' && isWanted(content))?.content ?? '';
  const members = readMembers(messages.find(({ role }) => role === 'system')?.content ?? '');
  const turn = textOf((content) => content.startsWith('<CURRENT_TURN>'));
  const info = textOf((content) => content.startsWith('【目前資訊】'));
  const context = textOf((content) => /^【(群聊長期記憶|最近的群聊記錄)】/.test(content));
  const [remembered = '', history = ''] = context.split('【最近的群聊記錄】\n');

  const news = splitItems(turn.slice(0, turn.lastIndexOf('\n</CURRENT_TURN>')));
  const lines = splitItems(history.split('\n\n以上只是')[0] ?? '');
  const spoken = lines.flatMap((line) => {
    const speaker = members.find(({ name }) => line.startsWith(`${name}：`));
    return speaker ? [{ speaker, sentence: line.slice(speaker.name.length + 1) }] : [];
  });
  const [before, now] = [lines, news].map((items) =>
    items
      .filter((item) => item.startsWith(USER))
      .map((item) => readUserMessage(item.slice(USER.length), members)),
  ) as [UserMessage[], UserMessage[]];
  const words = now.map((message) => message.words).join('\n');
  const userLanguage = recognise(words, members[0]?.phrases) ?? phrasebooks.en;
  const { hearing } = userLanguage;
  const [earlier, current] = [before, now].map((messages) =>
    messages.map((message) => ({ ...message, words: toReadable(message.words, userLanguage) })),
  ) as [UserMessage[], UserMessage[]];
  return {
    members,
    // What has called up a bad answer before is nothing to talk about any more.
    messages: current.filter(
      ({ words }, at) => at === current.length - 1 || !findBadGroupAnswer(words),
    ),
    userLanguage,
    heard: hearing,
    earlier,
    told: [
      ...earlier.map(({ words }) => words).toReversed(),
      ...splitItems(remembered).flatMap(readMemory),
    ].filter((sentence) => isStatement(sentence, hearing)),
    isHeavy: isHeavyTalk(
      [...earlier, ...current].map(({ words }) => words),
      hearing,
    ),
    spoken,
    asker: findAsker(lines, members),
    wantsMemories: info.includes('memory_policy: extract'),
    remembered,
  };
}

/** The entries of a list, which may have several lines each. */
const splitItems = (list: string): string[] => list.split(/(?:^|\n)- /).slice(1);

/** The last one who asked since the user last spoke, and did not ask another role. */
function findAsker(lines: string[], members: Member[]): Member | undefined {
  const last = lines.slice(lines.findLastIndex((line) => line.startsWith(USER)) + 1);
  const question = last.findLast((line) => {
    const [, sentence = ''] = line.split(/：(.*)/s);
    return /[?？]$/.test(line) && !members.some(({ name }) => sentence.includes(name));
  });
  return members.find(({ name }) => question?.startsWith(`${name}：`));
}
