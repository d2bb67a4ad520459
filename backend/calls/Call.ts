import { randomInt, randomUUID } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { AiConversationSession } from '@/call/session/aiConversationApi';
import type { CallMessageFromApp, CallMessageFromServer } from '@/platform/call-room/protocol';
import type { AiTextJob, PromptMessage } from '../ai/chatJob';
import { createToken } from '../auth/secrets';
import type { BackendContext } from '../context';
import type { CallSpeechSynthesizer } from '../speech/callVoice';
import type { CallSpeechRecognition } from '../speech/CallSpeechRecognition';
import { startCallSpeechRecognition } from '../speech/speechRecognition';
import { RoleInCall } from './RoleInCall';
import { CallBilling } from './CallBilling';
import { SoundPlayer } from './SoundPlayer';
import { parseCallCommandFromApp, parseCallMessageFromApp } from './parseMessages';

/**
 * Timeout for the app to enter the room. Before entering, the app requests the role's first
 * sentence and plays a ringtone.
 */
const JOIN_CALL_TIMEOUT_MS = 120_000;
/** If the app does not reconnect within this time, the call ends. */
const RECONNECT_TIMEOUT_MS = 15_000;
/**
 * Interval of keep-alive messages. The app reconnects if it receives no message for six seconds.
 */
const KEEP_ALIVE_INTERVAL_MS = 2000;
/**
 * The interval at which the server checks the user's remaining minutes. The server ends the call
 * only when two checks in a row find no minutes, so that the app has time to end the call first.
 */
const REMAINING_MINUTES_CHECK_INTERVAL_MS = 60_000;

/** Reason codes for the end of a call, as the app expects them. */
export const callEndReasons = { byUser: 0, byServer: 1 } as const;
type CallEndReason = (typeof callEndReasons)[keyof typeof callEndReasons];

export interface CallSettings {
  language: string;
  voice: string;
  /** The system prompt and the messages before the call. */
  prompt: PromptMessage[];
}

/**
 * A voice call between a user and a role. Ends if the app stays disconnected for too long, or if
 * the user has no minutes left.
 */
export class Call {
  readonly session = {
    id: randomUUID(),
    sessionId: randomUUID(),
    taskId: randomUUID(),
    uid: `user-${randomUUID()}`,
    sdkAppId: 1,
    userSig: createToken(),
    roomId: randomInt(1, 2 ** 32),
  } satisfies AiConversationSession;
  readonly player: SoundPlayer;
  readonly agent: RoleInCall;
  readonly meter: CallBilling;
  private readonly agentId = `agent-${randomUUID()}`;
  private socket?: WebSocket;
  /** The address of this server as the app sees it, for the URLs of sounds. */
  private origin = '';
  private absenceTimeout = setTimeout(
    () => this.end(callEndReasons.byServer),
    JOIN_CALL_TIMEOUT_MS,
  );
  private readonly intervals = [
    setInterval(() => this.sendKeepAlive(), KEEP_ALIVE_INTERVAL_MS),
    setInterval(() => this.checkMinutes(), REMAINING_MINUTES_CHECK_INTERVAL_MS),
  ];
  private hadNoMinutes = false;
  private readonly recognition: CallSpeechRecognition;
  /**
   * All messages to the app. After a lost connection, the app gets the messages that it has missed.
   */
  private readonly sentMessages: string[] = [];
  /**
   * Number of messages received from the app since the beginning of the call, including those of
   * earlier connections.
   */
  private receivedCount = 0;

  constructor(
    private readonly context: BackendContext,
    userId: string,
    settings: CallSettings,
    speak: CallSpeechSynthesizer,
    private readonly onEnd: () => void,
  ) {
    const { language, voice, prompt } = settings;
    this.meter = new CallBilling(context, userId);
    this.recognition = startCallSpeechRecognition(context.speechRecognition, language);
    this.player = new SoundPlayer(
      (message) => this.send(message),
      (id) => `${this.origin}/v1/ai-conversation/sounds/${id}`,
    );
    this.agent = new RoleInCall({
      userId: this.session.uid,
      agentId: this.agentId,
      language,
      prompt,
      player: this.player,
      createUtteranceRecognizer: () => this.recognition.createUtteranceRecognizer(),
      recognize: (input, signal) => this.logFailure('understand the user', input.recognize(signal)),
      generateReply: (messages, signal) =>
        this.logFailure('reply', this.generateReply({ messages, signal })),
      synthesize: (text) => speak({ text, voice }, language),
      report: (message) =>
        this.send({ type: 'command', cmdId: 1, message: JSON.stringify(message) }),
    });
  }

  /**
   * Connects the user to the room, also after a lost connection. `received` is the number of
   * messages that the app already has. The server sends all later messages again.
   */
  enter(socket: WebSocket, origin: string, received: number): void {
    this.socket?.terminate();
    this.socket = socket;
    this.origin = origin;
    this.restartAbsenceTimeout();
    // Ignore the events of a connection that a newer connection has replaced.
    const isCurrent = () => socket === this.socket;
    socket.on('pong', () => {
      if (isCurrent()) this.restartAbsenceTimeout();
    });
    socket.on('close', () => {
      if (isCurrent()) this.restartAbsenceTimeout();
    });
    socket.on('message', (data, isAudio) => {
      if (!isCurrent()) return;
      this.receivedCount += 1;
      if (isAudio) this.agent.addAudio(data as Buffer);
      else this.handleMessage(parseCallMessageFromApp(String(data)));
    });
    const entered: CallMessageFromServer = { type: 'entered', received: this.receivedCount };
    socket.send(JSON.stringify(entered));
    this.sentMessages.slice(received).forEach((message) => socket.send(message));
    this.send({ type: 'memberEntered', userId: this.agentId });
    this.meter.start();
    this.agent.reportCurrentState();
  }

  private handleMessage(message?: CallMessageFromApp): void {
    if (message?.type === 'played') this.player.handlePlayed(message.id);
    if (message?.type === 'leave') this.end(callEndReasons.byUser);
    if (message?.type !== 'command' || message.cmdId !== 2) return;
    const command = parseCallCommandFromApp(message.message);
    if (command?.type === 20000) this.agent.replyTo(command.payload.message);
    if (command?.type === 20001) this.agent.interrupt();
  }

  end(reason: CallEndReason): void {
    clearTimeout(this.absenceTimeout);
    this.intervals.forEach(clearInterval);
    this.agent.stop();
    this.recognition.close();
    this.meter.chargeMinutes();
    this.send({ type: 'closed', reason });
    this.socket?.close();
    this.socket = undefined;
    this.onEnd();
  }

  /**
   * Sends a keep-alive message and a ping, because a dead connection reports no error. The web
   * socket of the app replies to the ping automatically.
   */
  private sendKeepAlive(): void {
    if (!this.socket) return;
    this.send({ type: 'sign' });
    this.socket.ping();
  }

  /**
   * Restarts the timeout after which the call ends. Needed because a phone that loses its network
   * does not close the connection.
   */
  private restartAbsenceTimeout(): void {
    clearTimeout(this.absenceTimeout);
    this.absenceTimeout = setTimeout(() => this.end(callEndReasons.byServer), RECONNECT_TIMEOUT_MS);
  }

  private checkMinutes(): void {
    const hasNoMinutes = this.meter.chargeMinutes() <= 0;
    const isSecondCheck = this.hadNoMinutes;
    this.hadNoMinutes = hasNoMinutes;
    if (hasNoMinutes && isSecondCheck) this.end(callEndReasons.byServer);
  }

  private async generateReply(job: AiTextJob): Promise<string | undefined> {
    const result = await this.context.model.answer(job);
    if (result.status !== 'completed') return undefined;
    return result.completion.trim() || undefined;
  }

  /**
   * Logs an error instead of rejecting, so that the call can continue. Resolves to undefined after
   * an error.
   */
  private async logFailure<T>(task: string, work: Promise<T>): Promise<T | undefined> {
    try {
      return await work;
    } catch (error) {
      const { name, message } = error as Error;
      // The work was cancelled on purpose, so log nothing.
      if (name === 'AbortError') return undefined;
      this.context.log(`The role in a call could not ${task}: ${message}`);
      return undefined;
    }
  }

  /**
   * Stores a message, and sends it if the app is connected. After a lost connection, `enter` sends
   * the messages that the app has missed.
   */
  private send(message: CallMessageFromServer): void {
    const data = JSON.stringify(message);
    this.sentMessages.push(data);
    this.socket?.send(data);
  }
}
