import { composeReply } from '../composeReply';
import { findFactsAboutRole } from '../facts';
import { roleQuestionTopics } from '../phrases';
import type { LanguagePatterns } from '../phrases';
import { hasTesterCommand } from '../roleActionsByTesterCommand';
import { findTopic, isAppGeneratedNote, isLastingFact, isShortAnswer } from '../topics';
import { pickSentencesNotSaidRecently } from './pickSentencesNotSaidRecently';
import type { ParsedGroupPrompt } from './parseGroupPrompt';
import type { GroupMember } from './parseGroupMembers';
import { isQuestionAboutGroupMembers } from './tone';

const MAX_ANSWER_SENTENCES = 3;

interface GroupAnswerOptions {
  prompt: ParsedGroupPrompt;
  said: string;
  /**
   * Whether the role may repeat the user's words. Only one member of the group may do so, and only
   * if the words contain no member's name.
   */
  canEcho: boolean;
}

export function composeMemberAnswerToUser(
  speaker: GroupMember,
  messages: string[],
  context: GroupAnswerOptions,
): string[] {
  const { prompt, said, canEcho } = context;
  const { patterns, statements, userLanguage } = prompt;
  const { lines, facts, phrases } = speaker;
  const text = messages.at(-1) ?? '';

  // Test commands, such as "send me money", only work in chats with one role. In a group, the role
  // gives an evasive answer instead.
  if (!isAppGeneratedNote(text) && hasTesterCommand(text))
    return pickSentencesNotSaidRecently([lines.evade[0]], said);
  if (prompt.memberWhoAskedUser === speaker && isUninformativeAnswer(text, patterns)) {
    return pickSentencesNotSaidRecently(lines.forAnswerToRole, said);
  }
  const topic = findTopic(text, patterns);
  const hasAnswer =
    findFactsAboutRole(facts, text, patterns, phrases).length > 0 ||
    [...roleQuestionTopics, 'weather'].some((known) => known === topic);
  if (isQuestionAboutGroupMembers(text, patterns) && !hasAnswer)
    return pickSentencesNotSaidRecently(lines.evade, said);
  if (isLastingFact(text, patterns) && !topic)
    return pickSentencesNotSaidRecently(lines.learned, said);
  const reply = composeReply({
    ...speaker,
    isSimplified: false,
    patterns: patterns,
    system: '',
    messages,
    text: messages.join('\n'),
    spokenBefore: said,
    statements,
    olderStatements: [],
    age: '',
    userName: '',
    date: '',
    time: '',
    previousMessage: '',
    lastQuestion: '',
    isPainful: prompt.isPainful,
    canEcho: canEcho && phrases === userLanguage,
    isCall: false,
    hasNewChatBubbleStyle: false,
  });
  return reply.slice(0, MAX_ANSWER_SENTENCES);
}

/** Whether the message is a short reply without new information, such as "yes". */
export const isUninformativeAnswer = (text: string, patterns: LanguagePatterns): boolean =>
  !isAppGeneratedNote(text) &&
  [undefined, 'agreement', 'shrug'].includes(findTopic(text, patterns)) &&
  !patterns.isQuestion.test(text) &&
  !isLastingFact(text, patterns) &&
  isShortAnswer(text, patterns);
