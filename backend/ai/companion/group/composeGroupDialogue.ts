import { composeMemberAnswerToUser } from './composeMemberAnswerToUser';
import { chooseMembersToAnswerMessages, getSpeakingOrder } from './chooseMembersToAnswerMessages';
import { createGroupReplyBuilder, MAX_MESSAGES_IN_GROUP_REPLY } from './createGroupReplyBuilder';
import type { GroupReplyBuilder, GroupReplyMessage } from './createGroupReplyBuilder';
import { removeQuestions } from './questions';
import type { ParsedGroupPrompt } from './parseGroupPrompt';
import type { GroupMember } from './parseGroupMembers';
import { letMembersRespondToEachOther } from './letMembersRespondToEachOther';
import { findAnswerTone } from './tone';

/**
 * Writes the roles' messages for one round: their answers to the user, and their responses to each
 * other. `before` contains the roles' sentences from earlier rounds, which should not be repeated.
 */
export function composeGroupDialogue(
  prompt: ParsedGroupPrompt,
  before: string,
): GroupReplyMessage[] {
  const { members, messages, patterns } = prompt;
  const round = createGroupReplyBuilder(before);
  const speakingOrder = getSpeakingOrder(prompt);
  if (messages.length === 0) letMembersGreetEachOther(round, speakingOrder);
  else {
    const texts = messages.map(({ text }) => text);
    const tone = findAnswerTone(texts, patterns, prompt.isPainful);
    letMembersAnswerUser(round, prompt, speakingOrder);
    const mentionedMembers = new Set(messages.flatMap(({ mentioned }) => mentioned));
    letMembersRespondToEachOther(round, {
      speakingOrder:
        mentionedMembers.size > 0
          ? [...mentionedMembers, ...speakingOrder]
          : [...speakingOrder].reverse(),
      isPrivate: mentionedMembers.size > 0 && mentionedMembers.size < members.length,
      tone,
    });
  }
  return round.turns;
}

/**
 * The first member begins the round. Each following member greets the previous speaker. Then the
 * first member ends the round.
 */
function letMembersGreetEachOther({ say }: GroupReplyBuilder, speakingOrder: GroupMember[]): void {
  const speakers = speakingOrder.slice(0, MAX_MESSAGES_IN_GROUP_REPLY - 1);
  speakers.forEach((member, index) =>
    say(member, index === 0 ? 'arrive' : 'meet', speakers[index - 1]),
  );
  if (speakers[0]) say(speakers[0], 'settle');
}

/**
 * Decides which members answer which of the user's messages. If the user writes about suicide or
 * self-harm, only one member answers.
 */
function chooseAnsweringMembers(
  prompt: ParsedGroupPrompt,
  speakingOrder: GroupMember[],
): [GroupMember, string[]][] {
  const texts = prompt.messages.map(({ text }) => text);
  const isInDanger = texts.some((text) => prompt.patterns.topics.crisis.test(text));
  const answers = chooseMembersToAnswerMessages(prompt, speakingOrder).slice(
    0,
    MAX_MESSAGES_IN_GROUP_REPLY - 1,
  );
  return isInDanger ? answers.slice(0, 1).map(([speaker]) => [speaker, texts]) : answers;
}

function letMembersAnswerUser(
  round: GroupReplyBuilder,
  prompt: ParsedGroupPrompt,
  speakingOrder: GroupMember[],
): void {
  const { turns, getSpokenText, say } = round;
  const { members, patterns } = prompt;
  const answers = chooseAnsweringMembers(prompt, speakingOrder);
  answers.forEach(([speaker, messages], index) => {
    const text = messages.at(-1) ?? '';
    const isFollowing = answers.slice(0, index).some(([, others]) => others.at(-1) === text);
    const sentences = composeMemberAnswerToUser(speaker, messages, {
      prompt,
      said: getSpokenText(),
      canEcho: !isFollowing && !members.some(({ name }) => text.includes(name)),
    });
    const isRepeated = turns.some((turn) => turn.sentences.some((one) => sentences.includes(one)));
    const isLight = findAnswerTone(messages, patterns, prompt.isPainful) === 'light';
    if (isRepeated || (isFollowing && index > 1 && !isLight)) {
      return say(speaker, isLight ? 'add' : 'support');
    }
    // Only the last member may ask a question, so that the user gets one question at a time.
    const isLast = index === answers.length - 1;
    turns.push({ speaker, sentences: isLast ? sentences : removeQuestions(sentences) });
  });
}
