import { randomUUID } from 'node:crypto';
import type { AiDialogueState } from '@/call/session/agentMessages';
import type { ChatMessage } from '../ai/chatJob';
import type { Listening } from '../speech/CallHearing';
import { getExcuses } from './excuses';
import { Ear } from './Ear';
import type { Mouth } from './Mouth';
import { toSentences } from './toSentences';
import type { Sentence } from './toSentences';

/** So much speech is more than a "hm": the user wants to have the word. */
const interruptingMs = 500;
/** Nobody hears the role so soon, nor does the microphone. */
const soonestMs = 300;

const states: typeof AiDialogueState = {
  Listening: 1,
  Thinking: 2,
  Speaking: 3,
  Interrupted: 4,
  Finished: 5,
};

/** Nothing where they cannot be made out. */
type Words = Promise<string | undefined>;

/** What the user says from one long pause to the next. */
interface Turn {
  sound: Listening;
  /** It was said into the role's words. */
  isAside: boolean;
  /** Made in the last pause. What is said after that needs another one. */
  answer?: Answer;
}

/** An answer in the making. */
interface Answer {
  words: Words;
  sentences: Promise<Sentence[]>;
  /** Nobody waits for it any more. */
  drop(): void;
}

/** One thing that the role does, from the user's words to the end of the answer. */
interface Round {
  id: string;
  startedAt: number;
  spokenSince?: number;
  /** What of the answer the user has begun to hear. */
  said: string;
  isSaid: boolean;
}

interface AgentParts {
  /** The ids of both sides in the room. */
  userId: string;
  agentId: string;
  language: string;
  /** The role, and the chat before the call. */
  prompt: ChatMessage[];
  mouth: Mouth;
  listen: () => Listening;
  hear: (sound: Listening, signal: AbortSignal) => Words;
  /** Gives nothing when no answer can be made. */
  think: (messages: ChatMessage[], signal: AbortSignal) => Promise<string | undefined>;
  speak: (text: string) => Promise<Buffer>;
  /** Tells the app what goes on. */
  report: (message: object) => void;
}

/** The role on the telephone: it listens, thinks, speaks, and lets itself be interrupted. */
export class Agent {
  readonly dialogue: ChatMessage[] = [];
  private readonly ear = new Ear();
  private turn?: Turn;
  private round?: Round;
  private state: AiDialogueState = states.Listening;

  constructor(private readonly parts: AgentParts) {}

  /** Tells somebody who has just come what it is doing. */
  greet(): void {
    this.tellState(this.state);
  }

  /** Takes a piece of the user's voice. */
  listen(samples: Buffer): void {
    const heard = this.ear.take(samples);
    if (!heard) return;
    const turn = (this.turn ??= this.beginTurn());
    turn.sound.take(heard.samples);
    if (heard.spokenMs >= interruptingMs) this.interrupt();
    if (heard.isSpeech) {
      turn.answer?.drop();
      turn.answer = undefined;
    }
    // A short word into those of the role is no more than a "hm".
    if (heard.pause && !(turn.isAside && this.round)) {
      turn.answer ??= this.prepare((signal) => this.parts.hear(turn.sound, signal));
    }
    if (heard.pause !== 'long') return;
    turn.sound.end();
    this.turn = undefined;
    if (turn.answer) void this.reply(turn.answer);
  }

  private beginTurn(): Turn {
    const since = this.round?.spokenSince ?? Infinity;
    return { sound: this.parts.listen(), isAside: Date.now() - since > soonestMs };
  }

  /** Takes words as if the user had said them. */
  takeWords(words: string): void {
    void this.reply(this.prepare(async () => words));
  }

  /** Says what the app has written for it. */
  say(text: string): void {
    void this.begin((round) => this.speak(round, toSentences(text, this.parts.speak)));
  }

  interrupt(): void {
    if (!this.round) return;
    this.stop();
    this.tellState(states.Interrupted);
    this.tellState(states.Listening);
  }

  /** Ends what it does; the answer stands as far as it was heard. */
  stop(): void {
    const { round } = this;
    this.round = undefined;
    this.parts.mouth.hush();
    if (!round?.said) return;
    this.dialogue.push({ role: 'assistant', content: round.said.trim() });
    if (!round.isSaid) this.tellWords(round, this.parts.agentId, round.said, true);
  }

  private async begin(work: (round: Round) => Promise<void>): Promise<void> {
    this.stop();
    const round = { id: randomUUID(), startedAt: Date.now(), said: '', isSaid: false };
    this.round = round;
    await work(round);
    if (round !== this.round) return;
    if (round.said) this.tellState(states.Finished);
    this.stop();
    this.tellState(states.Listening);
  }

  /** Begins with an answer in the first short pause, so that it is there when the pause is long. */
  private prepare(hear: (signal: AbortSignal) => Words): Answer {
    const dropping = new AbortController();
    const { signal } = dropping;
    const isAnswering = !!this.round;
    const words = hear(signal);
    const sentences = words.then((known) => {
      // Who only coughs still waits for the last answer.
      const isOwed = known !== '' || (!isAnswering && this.dialogue.at(-1)?.role === 'user');
      return isOwed && !signal.aborted ? this.compose(known, signal) : [];
    });
    return { words, sentences, drop: () => dropping.abort() };
  }

  private async compose(words: string | undefined, signal: AbortSignal): Promise<Sentence[]> {
    const { language, prompt, think, speak } = this.parts;
    const excuses = getExcuses(language);
    if (words === undefined) return toSentences(excuses.unclear, speak);
    const last: ChatMessage[] = words ? [{ role: 'user', content: words }] : [];
    const answer = await think([...prompt, ...this.dialogue, ...last], signal);
    return signal.aborted ? [] : toSentences(answer ?? excuses.speechless, speak);
  }

  private async reply(answer: Answer): Promise<void> {
    // Whoever goes on speaking while the role begins has the word; no cough has.
    if (this.round && !(await answer.words)) return;
    await this.begin((round) => this.answer(round, answer));
  }

  private async answer(round: Round, { words, sentences }: Answer): Promise<void> {
    this.tellState(states.Thinking);
    const known = await words;
    if (known) {
      this.dialogue.push({ role: 'user', content: known });
      this.tellWords(round, this.parts.userId, known, true);
    }
    await this.speak(round, await sentences);
  }

  private async speak(round: Round, sentences: Sentence[]): Promise<void> {
    const { agentId, mouth } = this.parts;
    for (const [index, { text, getSound }] of sentences.entries()) {
      const sound = await getSound();
      // The user has gone on speaking, and will be answered after that.
      if (round !== this.round) return;
      const following = sentences[index + 1];
      void following?.getSound();
      if (index === 0) this.tellState(states.Speaking);
      round.spokenSince ??= Date.now();
      round.said += text;
      round.isSaid = !following;
      this.tellWords(round, agentId, round.said, round.isSaid);
      await mouth.play(sound);
    }
  }

  private tellState(state: AiDialogueState): void {
    this.state = state;
    const payload = { state, roundid: this.round?.id ?? '', timestamp: Date.now() };
    this.parts.report({ type: 10001, payload });
  }

  private tellWords({ id, startedAt }: Round, sender: string, text: string, end: boolean): void {
    const times = { start_time: String(startedAt), end_time: String(Date.now()) };
    this.parts.report({
      type: 10000,
      sender,
      payload: { text: text.trim(), ...times, roundid: id, end },
    });
  }
}
