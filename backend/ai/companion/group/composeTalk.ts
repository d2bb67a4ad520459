import { answerUser } from './answerUser';
import { assignMessages, orderSpeakers } from './assignMessages';
import { createTalk, MOST_TURNS } from './createTalk';
import type { Talk, Turn } from './createTalk';
import { withoutQuestions } from './questions';
import type { GroupSituation } from './readGroupPrompt';
import type { Member } from './readMembers';
import { respond } from './respond';
import { findTone } from './tone';

/** Who says what, from the first answer to the last word. `before` is what was said before. */
export function composeTalk(situation: GroupSituation, before: string): Turn[] {
  const { members, messages, heard } = situation;
  const talk = createTalk(before);
  const queue = orderSpeakers(situation);
  if (messages.length === 0) greet(talk, queue);
  else {
    const texts = messages.map(({ words }) => words);
    const tone = findTone(texts, heard, situation.isHeavy);
    answerAll(talk, situation, queue);
    const named = new Set(messages.flatMap(({ addressed }) => addressed));
    respond(talk, {
      queue: named.size > 0 ? [...named, ...queue] : [...queue].reverse(),
      isPrivate: named.size > 0 && named.size < members.length,
      tone,
    });
  }
  return talk.turns;
}

/** Everybody comes in, greeting the one before, and the first one has the last word. */
function greet({ say }: Talk, queue: Member[]): void {
  const order = queue.slice(0, MOST_TURNS - 1);
  order.forEach((member, at) => say(member, at === 0 ? 'arrive' : 'meet', order[at - 1]));
  if (order[0]) say(order[0], 'settle');
}

/** Who answers what. To somebody in danger one role speaks, and nobody talks over it. */
function assignAnswers(situation: GroupSituation, queue: Member[]): [Member, string[]][] {
  const texts = situation.messages.map(({ words }) => words);
  const isInDanger = texts.some((words) => situation.heard.topics.crisis.test(words));
  const answers = assignMessages(situation, queue).slice(0, MOST_TURNS - 1);
  return isInDanger ? answers.slice(0, 1).map(([speaker]) => [speaker, texts]) : answers;
}

/** Each of those whose turn it is answers the user in its own way. */
function answerAll(talk: Talk, situation: GroupSituation, queue: Member[]): void {
  const { turns, getSaid, say } = talk;
  const { members, heard } = situation;
  const answers = assignAnswers(situation, queue);
  answers.forEach(([speaker, messages], at) => {
    const words = messages.at(-1) ?? '';
    const isFollowing = answers.slice(0, at).some(([, others]) => others.at(-1) === words);
    const sentences = answerUser(speaker, messages, {
      situation,
      said: getSaid(),
      canEcho: !isFollowing && !members.some(({ name }) => words.includes(name)),
    });
    const isRepeated = turns.some((turn) => turn.sentences.some((one) => sentences.includes(one)));
    const isLight = findTone(messages, heard, situation.isHeavy) === 'light';
    if (isRepeated || (isFollowing && at > 1 && !isLight)) {
      return say(speaker, isLight ? 'add' : 'support');
    }
    // One question at a time: only the last one who answers may ask.
    const isLast = at === answers.length - 1;
    turns.push({ speaker, sentences: isLast ? sentences : withoutQuestions(sentences) });
  });
}
