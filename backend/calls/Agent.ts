import { randomUUID } from 'node:crypto';
import type { AiDialogueState } from '@/call/session/agentMessages';
import type { ChatMessage } from '../ai/chatJob';
import { getExcuses } from './excuses';
import { Ear } from './Ear';
import type { Mouth } from './Mouth';
import { TurnHearing } from './TurnHearing';

/** So much speech is more than a "hm": the user wants to have the word. */
const interruptingMs = 500;

const states: typeof AiDialogueState = {
  Listening: 1,
  Thinking: 2,
  Speaking: 3,
  Interrupted: 4,
  Finished: 5,
};

/** One thing that the role does, from the user's words to the end of the answer. */
interface Round {
  id: string;
  startedAt: number;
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
  hear: (wave: Buffer) => Promise<string | undefined>;
  /** Gives nothing when no answer can be made. */
  think: (messages: ChatMessage[]) => Promise<string | undefined>;
  speak: (text: string) => Promise<Buffer>;
  /** Tells the app what goes on. */
  report: (message: object) => void;
}

/** The role on the telephone: it listens, thinks, speaks, and lets itself be interrupted. */
export class Agent {
  readonly dialogue: ChatMessage[] = [];
  private readonly ear = new Ear();
  private readonly hearing: TurnHearing;
  private round?: Round;
  private state: AiDialogueState = states.Listening;

  constructor(private readonly parts: AgentParts) {
    this.hearing = new TurnHearing(parts.hear);
  }

  /** Tells somebody who has just come what it is doing. */
  greet(): void {
    this.tellState(this.state);
  }

  /** Takes a piece of the user's voice. */
  listen(samples: Buffer): void {
    const turn = this.ear.take(samples);
    if (this.ear.spokenMs >= interruptingMs) this.interrupt();
    if (!turn || this.round) return;
    if (!turn.isOver) this.hearing.hearEarly(turn);
    else void this.begin((round) => this.answer(round, this.hearing.hear(turn)));
  }

  /** Takes words as if the user had said them. */
  takeWords(words: string): void {
    void this.begin((round) => this.answer(round, Promise.resolve(words)));
  }

  /** Says what the app has written for it. */
  say(text: string): void {
    void this.begin((round) => this.speak(round, text));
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

  private async answer(round: Round, hearing: Promise<string | undefined>): Promise<void> {
    const { userId, language, prompt, think } = this.parts;
    const excuses = getExcuses(language);
    this.tellState(states.Thinking);
    const words = await hearing;
    if (words === undefined) return this.speak(round, excuses.unclear);
    if (!words) return;
    this.dialogue.push({ role: 'user', content: words });
    this.tellWords(round, userId, words, true);
    // The user has gone on speaking, and will be answered after that.
    if (round !== this.round) return;
    const answer = await think([...prompt, ...this.dialogue]);
    await this.speak(round, answer ?? excuses.speechless);
  }

  /** Sentence by sentence: the first is heard while the next is still being made. */
  private async speak(round: Round, text: string): Promise<void> {
    const { agentId, mouth, speak } = this.parts;
    // Sentences end alike in all languages, and a role's may be one that nobody knows.
    const sentences = [...new Intl.Segmenter('en', { granularity: 'sentence' }).segment(text)];
    let prepared: Promise<Buffer> | undefined;
    for (const [index, { segment }] of sentences.entries()) {
      if (round !== this.round) return;
      const sound = await (prepared ?? speak(segment));
      if (round !== this.round) return;
      const following = sentences[index + 1]?.segment;
      prepared = following ? speak(following) : undefined;
      if (index === 0) this.tellState(states.Speaking);
      round.said += segment;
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
