import type { AiTextJob } from '../../chatJob';
import { isUserUpset } from '../mood';
import { phrasebooks, recognizeLanguage } from '../phrases';
import type { LanguagePatterns, Phrasebook } from '../phrases';
import { splitMemoryIntoSentences } from '../collectUserStatements';
import { isStatement, normalizeUserText } from '../topics';
import { findGroupChatFailureToSimulate } from './groupChatFailuresToSimulate';
import { parseGroupMembers } from './parseGroupMembers';
import type { GroupMember } from './parseGroupMembers';
import { parseUserMessage } from './parseUserMessage';
import type { UserMessage } from './parseUserMessage';

export interface ParsedGroupPrompt {
  members: GroupMember[];
  /** The user's new messages, to which the members reply. Empty if the group is new. */
  messages: UserMessage[];
  /** The phrasebook of the language that the user writes in. */
  userLanguage: Phrasebook;
  patterns: LanguagePatterns;
  /** The user's messages from earlier rounds, oldest first. */
  earlier: UserMessage[];
  /** The user's statements in `earlier` and `memories`, newest first. */
  statements: string[];
  /** Whether the conversation is about something painful or frightening for the user. */
  isPainful: boolean;
  /** The members' earlier sentences, oldest first. */
  spokenBefore: { speaker: GroupMember; sentence: string }[];
  /**
   * The member who last asked the user a question. The user's new `messages` may answer this
   * question.
   */
  memberWhoAskedUser?: GroupMember;
  /** Whether the prompt asks for new memories in the reply. */
  wantsMemories: boolean;
  memories: string;
}

const USER_PREFIX = '使用者：';

export const isGroupReplyRequest = ({ messages }: AiTextJob): boolean =>
  messages.some(({ role, content }) => role === 'system' && content.includes('<turn speakerId='));

/** Returns the user's messages from a history that also contains the roles' messages. */
const parseUserMessages = (items: string[], members: GroupMember[]): UserMessage[] =>
  items
    .filter((item) => item.startsWith(USER_PREFIX))
    .map((item) => parseUserMessage(item.slice(USER_PREFIX.length), members));

export function parseGroupPrompt({ messages }: AiTextJob): ParsedGroupPrompt {
  const system = messages.find(({ role }) => role === 'system')?.content ?? '';
  const findSection = (pattern: RegExp): string =>
    messages.find(({ role, content }) => role !== 'system' && pattern.test(content))?.content ?? '';
  const members = parseGroupMembers(system);
  const round = findSection(/^<CURRENT_TURN>/);
  const info = findSection(/^【目前資訊】/);
  const context = findSection(/^【(群聊長期記憶|最近的群聊記錄)】/);
  const [memories = '', history = ''] = context.split('【最近的群聊記錄】\n');
  const newItems = splitListItems(round.slice(0, round.lastIndexOf('\n</CURRENT_TURN>')));
  const oldItems = splitListItems(history.split('\n\n以上只是')[0] ?? '');

  const newMessages = parseUserMessages(newItems, members);
  const newText = newMessages.map(({ text }) => text).join('\n');
  const userLanguage = recognizeLanguage(newText, members[0]?.phrases) ?? phrasebooks.en;
  const { patterns } = userLanguage;
  const prepare = (message: UserMessage): UserMessage => ({
    ...message,
    text: normalizeUserText(message.text, userLanguage),
  });
  const current = newMessages.map(prepare);
  const earlier = parseUserMessages(oldItems, members).map(prepare);
  const getTexts = (from: UserMessage[]): string[] => from.map(({ text }) => text);
  return {
    members,
    // For testing, users can request an invalid reply, for example by writing "broken xml". Leave
    // out earlier messages with such a request, so that the next replies are valid again.
    messages: current.filter(
      ({ text }, index) => index === current.length - 1 || !findGroupChatFailureToSimulate(text),
    ),
    userLanguage,
    patterns: patterns,
    earlier,
    statements: [
      ...getTexts(earlier).toReversed(),
      ...splitListItems(memories).flatMap(splitMemoryIntoSentences),
    ].filter((sentence) => isStatement(sentence, patterns)),
    isPainful: isUserUpset([...getTexts(earlier), ...getTexts(current)], patterns),
    spokenBefore: oldItems.flatMap((item) => {
      const speaker = members.find(({ name }) => item.startsWith(`${name}：`));
      return speaker ? [{ speaker, sentence: item.slice(speaker.name.length + 1) }] : [];
    }),
    memberWhoAskedUser: findMemberWhoAskedUser(oldItems, members),
    wantsMemories: info.includes('memory_policy: extract'),
    memories: memories,
  };
}

/** Splits a list into its items, which may have several lines. */
const splitListItems = (list: string): string[] => list.split(/(?:^|\n)- /).slice(1);

/** Returns the last member who has asked the user something since the user's last message. */
function findMemberWhoAskedUser(lines: string[], members: GroupMember[]): GroupMember | undefined {
  const last = lines.slice(lines.findLastIndex((line) => line.startsWith(USER_PREFIX)) + 1);
  const question = last.findLast((line) => {
    const [, sentence = ''] = line.split(/：(.*)/s);
    return /[?？]$/.test(line) && !members.some(({ name }) => sentence.includes(name));
  });
  return members.find(({ name }) => question?.startsWith(`${name}：`));
}
