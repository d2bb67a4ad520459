import { randomInt, randomUUID } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { AiConversationSession } from '@/call/session/aiConversationApi';
import type { FromRoom, ToRoom } from '@/platform/call-room/wire';
import type { ChatJob, ChatMessage } from '../ai/chatJob';
import { createToken } from '../auth/secrets';
import type { Context } from '../context';
import type { SpeakInCall } from '../speech/callVoice';
import type { CallHearing } from '../speech/CallHearing';
import { openHearing } from '../speech/hearing';
import { Agent } from './Agent';
import { Meter } from './Meter';
import { Mouth } from './Mouth';
import { readAgentCommand, readRoomMessage } from './readMessage';

/** The app asks for the role's first words and lets it ring before it enters. */
const longestRingMs = 120_000;
const longestAbsenceMs = 15_000;
/** The app takes a line for lost that has brought nothing for a few of these. */
const signEveryMs = 2000;
/** Without minutes a call goes on for one to two of these, so that the app can end it itself. */
const lookAtMinutesEveryMs = 60_000;

/** Why the server ends a visit; 0 is the user's own wish. */
export const endings = { byUser: 0, byServer: 1 } as const;
type Ending = (typeof endings)[keyof typeof endings];

export interface CallSettings {
  language: string;
  voice: string;
  /** The role, and the chat before the call. */
  prompt: ChatMessage[];
}

/** One call: who may enter its room, the role's agent in it, and when it ends. */
export class Call {
  readonly session: AiConversationSession = {
    id: randomUUID(),
    sessionId: randomUUID(),
    taskId: randomUUID(),
    uid: `user-${randomUUID()}`,
    sdkAppId: 1,
    userSig: createToken(),
    roomId: randomInt(1, 2 ** 32),
  };
  readonly mouth: Mouth;
  readonly agent: Agent;
  readonly meter: Meter;
  private readonly agentId = `agent-${randomUUID()}`;
  private socket?: WebSocket;
  /** Where the app reaches this server. */
  private origin = '';
  private absence = setTimeout(() => this.end(endings.byServer), longestRingMs);
  private readonly rounds = [
    setInterval(() => this.giveSign(), signEveryMs),
    setInterval(() => this.lookAtMinutes(), lookAtMinutesEveryMs),
  ];
  private isUsedUp = false;
  private readonly hearing: CallHearing;
  /** All that the app was told, or should have been. */
  private readonly told: string[] = [];
  /** How much has come from the app, over all sockets. */
  private received = 0;

  constructor(
    private readonly context: Context,
    userId: string,
    settings: CallSettings,
    speak: SpeakInCall,
    private readonly onEnd: () => void,
  ) {
    const { language, voice, prompt } = settings;
    this.meter = new Meter(context, userId);
    this.hearing = openHearing(context.hear, language);
    this.mouth = new Mouth(
      (message) => this.send(message),
      (id) => `${this.origin}/v1/ai-conversation/sounds/${id}`,
    );
    this.agent = new Agent({
      userId: this.session.uid,
      agentId: this.agentId,
      language,
      prompt,
      mouth: this.mouth,
      listen: () => this.hearing.listen(),
      hear: (sound, signal) => this.attempt('hear', sound.understand(signal)),
      think: (messages, signal) => this.attempt('answer', this.think({ messages, signal })),
      speak: (text) => speak({ text, voice }, language),
      report: (message) =>
        this.send({ type: 'command', cmdId: 1, message: JSON.stringify(message) }),
    });
  }

  /** Lets the user in; who comes again after a lost connection takes the old one's place. */
  enter(socket: WebSocket, origin: string, received: number): void {
    this.socket?.terminate();
    this.socket = socket;
    this.origin = origin;
    this.expectSign();
    // What an earlier socket still brings is of no account any more.
    const isHere = () => socket === this.socket;
    socket.on('pong', () => isHere() && this.expectSign());
    socket.on('close', () => isHere() && this.expectSign());
    socket.on('message', (data, isSound) => {
      if (!isHere()) return;
      this.received += 1;
      if (isSound) this.agent.listen(data as Buffer);
      else this.take(readRoomMessage(String(data)));
    });
    socket.send(JSON.stringify({ type: 'entered', received: this.received } satisfies FromRoom));
    this.told.slice(received).forEach((message) => socket.send(message));
    this.send({ type: 'memberEntered', userId: this.agentId });
    this.meter.start();
    this.agent.greet();
  }

  private take(message?: ToRoom): void {
    if (message?.type === 'played') this.mouth.takePlayed(message.id);
    if (message?.type === 'leave') this.end(endings.byUser);
    if (message?.type !== 'command' || message.cmdId !== 2) return;
    const command = readAgentCommand(message.message);
    if (command?.type === 20000) this.agent.takeWords(command.payload.message);
    if (command?.type === 20001) this.agent.interrupt();
  }

  end(reason: Ending): void {
    clearTimeout(this.absence);
    this.rounds.forEach(clearInterval);
    this.agent.stop();
    this.hearing.close();
    this.meter.count();
    this.send({ type: 'closed', reason });
    this.socket?.close();
    this.socket = undefined;
    this.onEnd();
  }

  /** Neither side hears of a line that dies. The app's answer comes by itself, as a pong. */
  private giveSign(): void {
    if (!this.socket) return;
    this.send({ type: 'sign' });
    this.socket.ping();
  }

  /** A phone that has lost its network does not say so. */
  private expectSign(): void {
    clearTimeout(this.absence);
    this.absence = setTimeout(() => this.end(endings.byServer), longestAbsenceMs);
  }

  private lookAtMinutes(): void {
    const wasUsedUp = this.isUsedUp;
    this.isUsedUp = this.meter.count() <= 0;
    if (wasUsedUp && this.isUsedUp) this.end(endings.byServer);
  }

  private async think(job: ChatJob): Promise<string | undefined> {
    const result = await this.context.model.answer(job);
    return (result.status === 'completed' && result.completion.trim()) || undefined;
  }

  /** What fails leaves the role without words, and the call goes on. */
  private async attempt<T>(what: string, work: Promise<T>): Promise<T | undefined> {
    try {
      return await work;
    } catch (error) {
      const { name, message } = error as Error;
      // Nobody has waited for it any more.
      if (name === 'AbortError') return undefined;
      this.context.log(`A role on the telephone could not ${what}: ${message}`);
      return undefined;
    }
  }

  /** The app gets it once, also after a break. */
  private send(message: FromRoom): void {
    const data = JSON.stringify(message);
    this.told.push(data);
    this.socket?.send(data);
  }
}
