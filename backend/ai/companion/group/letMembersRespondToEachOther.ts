import {
  MAX_MESSAGES_IN_GROUP_REPLY,
  MIN_MESSAGES_IN_GROUP_REPLY,
} from './createGroupReplyBuilder';
import type { GroupReplyBuilder } from './createGroupReplyBuilder';
import { pickSentencesNotSaidRecently } from './pickSentencesNotSaidRecently';
import { endsWithQuestion } from './questions';
import type { GroupMember } from './parseGroupMembers';
import type { AnswerTone } from './tone';

/**
 * How another member responds to a statement, depending on the tone of the conversation. Questions
 * get other responses.
 */
const RESPONSE_BY_TONE = { heavy: 'support', gentle: 'agree', light: 'tease' } as const;

/**
 * The kinds of lines with which a role replies to another member's response. If the member says a
 * `tease` line, the role replies with a `toTease` line.
 */
const FOLLOW_UP_KIND_BY_RESPONSE_KIND = {
  asked: 'toAsked',
  attend: 'toAsked',
  tease: 'toTease',
  agree: 'toAgree',
  support: 'support',
} as const;

interface MemberResponseOptions {
  /** All members, in the order in which they should speak next. */
  speakingOrder: GroupMember[];
  /**
   * Whether the user has addressed only some of the members. The group's reply then ends without a
   * closing remark, such as "We'll be quiet now".
   */
  isPrivate: boolean;
  tone: AnswerTone;
}

/**
 * Continues the conversation after the last message: another member may comment on the message, its
 * author may reply, and a third member may make a closing remark.
 */
export function letMembersRespondToEachOther(
  round: GroupReplyBuilder,
  { speakingOrder, isPrivate, tone }: MemberResponseOptions,
): void {
  const { turns, say } = round;
  const last = turns.at(-1);
  if (!last) return;
  const { speaker } = last;
  const [first, second] = new Set(speakingOrder.filter((member) => member !== speaker));
  if (!first) return letSingleMemberContinueSpeaking(round, speaker);

  const isAsked = endsWithQuestion(last.sentences);
  const canClose = !isPrivate && second !== undefined;
  if (turns.length < MAX_MESSAGES_IN_GROUP_REPLY - 1) {
    const listening = Math.random() < 0.5 ? 'asked' : 'attend';
    const kind = isAsked ? listening : RESPONSE_BY_TONE[tone];
    say(first, kind, speaker);
    if (!canClose || turns.length < MIN_MESSAGES_IN_GROUP_REPLY || Math.random() < 0.5) {
      say(speaker, FOLLOW_UP_KIND_BY_RESPONSE_KIND[kind], first);
    }
  }
  const isEnough = turns.length >= MIN_MESSAGES_IN_GROUP_REPLY && Math.random() < 0.3;
  if (!canClose || isEnough || turns.length >= MAX_MESSAGES_IN_GROUP_REPLY) return;
  if (isAsked) say(second, 'closeAsked', speaker);
  else say(second, tone === 'light' ? 'closeLightly' : 'closeGently');
}

/**
 * Adds two more turns for the same role if the group has no other member, because the app expects
 * at least three turns.
 */
function letSingleMemberContinueSpeaking(
  { turns, getSpokenText }: GroupReplyBuilder,
  speaker: GroupMember,
): void {
  const { reactions, followUpQuestions } = speaker.phrases;
  for (const lines of [reactions, followUpQuestions]) {
    turns.push({ speaker, sentences: pickSentencesNotSaidRecently(lines, getSpokenText()) });
  }
}
