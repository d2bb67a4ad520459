import { randomUUID } from 'node:crypto';
import type { AiDialogueState } from '@/call/session/agentMessages';
import type { PromptMessage } from '../ai/chatJob';
import type { UtteranceRecognizer } from '../speech/CallSpeechRecognition';
import { getFallbackReplies } from './fallbackReplies';
import { SpeechDetector } from './SpeechDetector';
import type { SoundPlayer } from './SoundPlayer';
import { splitIntoSentences } from './splitIntoSentences';
import type { Sentence } from './splitIntoSentences';

/**
 * Min duration of speech that interrupts the role. Shorter sounds, such as "hm", do not interrupt.
 */
const MIN_INTERRUPTION_MS = 500;
/**
 * The time that users need to react to the role's voice. While the role speaks, short reactions
 * such as "hm" get no reply. But a word that begins sooner cannot be a reaction, so it gets a
 * reply.
 */
const MIN_REACTION_MS = 300;

const states: typeof AiDialogueState = {
  Listening: 1,
  Thinking: 2,
  Speaking: 3,
  Interrupted: 4,
  Finished: 5,
};

/** The recognized text. Empty if nothing was said, undefined if the speech is not intelligible. */
type RecognitionPromise = Promise<string | undefined>;

/** The user's speech between two long pauses. */
interface UserTurn {
  input: UtteranceRecognizer;
  /** Whether the user began to speak while hearing the role. */
  beganDuringReply: boolean;
  /**
   * The reply to what the user has said so far, prepared while the user pauses. Cancelled if the
   * user continues to speak.
   */
  reply?: PreparedReply;
}

interface PreparedReply {
  userText: RecognitionPromise;
  sentences: Promise<Sentence[]>;
  cancel(): void;
}

/** A spoken reply of the role, and how much of the reply the user has already heard. */
interface SpokenReplyProgress {
  id: string;
  startedAt: number;
  speakingSince?: number;
  /** The sentences of the reply that have been played, and the sentence that is being played. */
  spokenText: string;
  /** Whether `spokenText` is the whole reply. */
  isComplete: boolean;
}

interface RoleInCallOptions {
  /** The user's id in the room of the call. */
  userId: string;
  /** The id under which the role takes part in the call. */
  agentId: string;
  language: string;
  /** The system prompt and the messages before the call. */
  prompt: PromptMessage[];
  player: SoundPlayer;
  createUtteranceRecognizer: () => UtteranceRecognizer;
  recognize: (input: UtteranceRecognizer, signal: AbortSignal) => RecognitionPromise;
  /** Resolves to undefined if no reply could be generated. */
  generateReply: (messages: PromptMessage[], signal: AbortSignal) => Promise<string | undefined>;
  synthesize: (text: string) => Promise<Buffer>;
  /** Sends a new state or transcript to the app. */
  report: (message: object) => void;
}

/**
 * The role's side of a call. Recognizes the user's speech, plays replies, and stops when the user
 * interrupts.
 */
export class RoleInCall {
  readonly dialogue: PromptMessage[] = [];
  private readonly detector = new SpeechDetector();
  private turn?: UserTurn;
  private round?: SpokenReplyProgress;
  private state: AiDialogueState = states.Listening;

  constructor(private readonly options: RoleInCallOptions) {}

  /** Sends the current state to an app that has just connected. */
  reportCurrentState(): void {
    this.reportState(this.state);
  }

  /**
   * Adds the next chunk of the user's audio. Interrupts the role if the user has spoken long
   * enough.
   */
  addAudio(samples: Buffer): void {
    const speech = this.detector.add(samples);
    if (!speech) return;
    const turn = (this.turn ??= this.beginTurn());
    turn.input.add(speech.samples);
    if (speech.spokenMs >= MIN_INTERRUPTION_MS) this.interrupt();
    if (speech.isSpeaking) {
      turn.reply?.cancel();
      turn.reply = undefined;
    }
    // Do not reply to a short sound, such as "hm", that the user makes during the role's reply
    // (`round`). Longer speech has already interrupted the reply, which clears `round`.
    const needsReply = !turn.beganDuringReply || !this.round;
    if (speech.pause && needsReply) {
      turn.reply ??= this.prepareReply((signal) => this.options.recognize(turn.input, signal));
    }
    if (speech.pause !== 'long') return;
    turn.input.end();
    this.turn = undefined;
    if (turn.reply) void this.deliverReply(turn.reply);
  }

  private beginTurn(): UserTurn {
    const speakingSince = this.round?.speakingSince;
    const beganDuringReply =
      speakingSince !== undefined && Date.now() - speakingSince > MIN_REACTION_MS;
    return { input: this.options.createUtteranceRecognizer(), beganDuringReply };
  }

  /** Replies to a text as if the user had said it. */
  replyTo(text: string): void {
    void this.deliverReply(this.prepareReply(async () => text));
  }

  /** Speaks a text that the app provides. */
  say(text: string): void {
    void this.runRound((round) =>
      this.speak(round, splitIntoSentences(text, this.options.synthesize)),
    );
  }

  interrupt(): void {
    if (!this.round) return;
    this.stop();
    this.reportState(states.Interrupted);
    this.reportState(states.Listening);
  }

  /**
   * Stops the role's current reply. The part that the user has already heard is added to the
   * dialogue.
   */
  stop(): void {
    const { round } = this;
    this.round = undefined;
    this.options.player.stop();
    if (!round?.spokenText) return;
    this.dialogue.push({ role: 'assistant', content: round.spokenText.trim() });
    if (!round.isComplete) {
      this.reportTranscript(round, this.options.agentId, round.spokenText, true);
    }
  }

  /**
   * Calls `work`, in which the role thinks and speaks. If the role is still speaking, stops its
   * previous reply first.
   */
  private async runRound(work: (round: SpokenReplyProgress) => Promise<void>): Promise<void> {
    this.stop();
    const round: SpokenReplyProgress = {
      id: randomUUID(),
      startedAt: Date.now(),
      spokenText: '',
      isComplete: false,
    };
    this.round = round;
    await work(round);
    if (round !== this.round) return;
    if (round.spokenText) this.reportState(states.Finished);
    this.stop();
    this.reportState(states.Listening);
  }

  /**
   * Begins to prepare a reply in the first short pause, so that the reply is ready when the pause
   * becomes long.
   */
  private prepareReply(recognize: (signal: AbortSignal) => RecognitionPromise): PreparedReply {
    const controller = new AbortController();
    const { signal } = controller;
    const isReplying = this.round !== undefined;
    const userText = recognize(signal);
    const sentences = userText.then((text) => {
      const hasSpoken = text !== '';
      // Whether the user's last message still has no reply. The role must then reply, even if the
      // new sound was only a cough.
      const isReplyMissing = !isReplying && this.dialogue.at(-1)?.role === 'user';
      const needsReply = hasSpoken || isReplyMissing;
      return needsReply && !signal.aborted ? this.composeReply(text, signal) : [];
    });
    return { userText, sentences, cancel: () => controller.abort() };
  }

  private async composeReply(
    userText: string | undefined,
    signal: AbortSignal,
  ): Promise<Sentence[]> {
    const { language, prompt, generateReply, synthesize } = this.options;
    const fallbackReplies = getFallbackReplies(language);
    if (userText === undefined) {
      return splitIntoSentences(fallbackReplies.unintelligible, synthesize);
    }
    const messages = [...prompt, ...this.dialogue];
    if (userText) messages.push({ role: 'user', content: userText });
    const reply = await generateReply(messages, signal);
    return signal.aborted ? [] : splitIntoSentences(reply ?? fallbackReplies.failed, synthesize);
  }

  private async deliverReply(reply: PreparedReply): Promise<void> {
    if (this.round) {
      // Speech interrupts the current reply, but other sounds, such as a cough, do not.
      const userText = await reply.userText;
      if (!userText) return;
    }
    await this.runRound((round) => this.speakReply(round, reply));
  }

  private async speakReply(round: SpokenReplyProgress, reply: PreparedReply): Promise<void> {
    this.reportState(states.Thinking);
    const userText = await reply.userText;
    if (userText) {
      this.dialogue.push({ role: 'user', content: userText });
      this.reportTranscript(round, this.options.userId, userText, true);
    }
    await this.speak(round, await reply.sentences);
  }

  private async speak(round: SpokenReplyProgress, sentences: Sentence[]): Promise<void> {
    const { agentId, player } = this.options;
    for (const [index, sentence] of sentences.entries()) {
      const sound = await sentence.synthesize();
      // Stop speaking if the user has interrupted the role, or if the role has begun a newer reply.
      if (round !== this.round) return;
      const nextSentence = sentences[index + 1];
      // Synthesize the next sentence while this one plays.
      void nextSentence?.synthesize();
      if (index === 0) this.reportState(states.Speaking);
      round.speakingSince ??= Date.now();
      round.spokenText += sentence.text;
      round.isComplete = !nextSentence;
      this.reportTranscript(round, agentId, round.spokenText, round.isComplete);
      await player.play(sound);
    }
  }

  private reportState(state: AiDialogueState): void {
    this.state = state;
    const payload = { state, roundid: this.round?.id ?? '', timestamp: Date.now() };
    this.options.report({ type: 10001, payload });
  }

  private reportTranscript(
    round: SpokenReplyProgress,
    sender: string,
    text: string,
    isFinal: boolean,
  ): void {
    this.options.report({
      type: 10000,
      sender,
      payload: {
        text: text.trim(),
        start_time: String(round.startedAt),
        end_time: String(Date.now()),
        roundid: round.id,
        end: isFinal,
      },
    });
  }
}
