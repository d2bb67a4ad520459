import { FEWEST_TURNS, MOST_TURNS } from './createTalk';
import type { Talk } from './createTalk';
import { pickLine } from './pickLine';
import { endsInQuestion } from './questions';
import type { Member } from './readMembers';
import type { Tone } from './tone';

/** How the others take up what was said, unless it was a question. */
const kinds = { heavy: 'support', gentle: 'agree', light: 'tease' } as const;

/** What the one who was taken up says to the one who did so. */
const replies = {
  asked: 'toAsked',
  attend: 'toAsked',
  tease: 'toTease',
  agree: 'toAgree',
  support: 'support',
} as const;

interface Company {
  /** All members, those first who should speak next. */
  queue: Member[];
  /** Only some of them are spoken to, so that nobody else has the last word. */
  isPrivate: boolean;
  tone: Tone;
}

/** The others take up the last answer, and somebody ends the talk. */
export function respond(talk: Talk, { queue, isPrivate, tone }: Company): void {
  const { turns, say } = talk;
  const last = turns.at(-1);
  if (!last) return;
  const { speaker } = last;
  const [first, second] = new Set(queue.filter((member) => member !== speaker));
  if (!first) return goOnAlone(talk, speaker);

  const isAsked = endsInQuestion(last.sentences);
  const isCloserThere = !isPrivate && second !== undefined;
  if (turns.length < MOST_TURNS - 1) {
    const listening = Math.random() < 0.5 ? 'asked' : 'attend';
    const kind = isAsked ? listening : kinds[tone];
    say(first, kind, speaker);
    if (!isCloserThere || turns.length < FEWEST_TURNS || Math.random() < 0.5) {
      say(speaker, replies[kind], first);
    }
  }
  const isEnough = turns.length >= FEWEST_TURNS && Math.random() < 0.3;
  if (!isCloserThere || isEnough || turns.length >= MOST_TURNS) return;
  if (isAsked) say(second, 'closeAsked', speaker);
  else say(second, tone === 'light' ? 'closeLightly' : 'closeGently');
}

function goOnAlone({ turns, getSaid }: Talk, speaker: Member): void {
  const { reactions, askingBack } = speaker.phrases;
  for (const lines of [reactions, askingBack]) {
    turns.push({ speaker, sentences: pickLine(lines, getSaid()) });
  }
}
